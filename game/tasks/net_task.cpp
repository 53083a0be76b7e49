/*
 * Sends one request for each call about tasks. The two list calls pass their callback through
 * dataTo, and the three claims through booked. A new call that brings a reward has to use booked
 * as well, or its winnings would not be entered.
 */
#include "game/tasks/net_task.h"

#include "game/session/booked.h"

void Net_task::getMainTasks(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "task.mainTask", Value::of());
}

void Net_task::getDailyTasks(Callback callback) {
    sendRequest(dataTo(std::move(callback)), "task.dailyTask", Value::of());
}

void Net_task::mainTaskReward(const std::string& taskId, Callback callback) {
    sendRequest(booked(std::move(callback)), "task.mainTaskReward", Value::of({{"taskId", taskId}}));
}

void Net_task::dailyTaskReward(const std::string& dailyTaskId, Callback callback) {
    sendRequest(booked(std::move(callback)), "task.dailyTaskReward",
                Value::of({{"dailyTaskId", dailyTaskId}}));
}

void Net_task::getDailyBoxReward(int boxId, Callback callback) {
    sendRequest(booked(std::move(callback)), "task.dailyTaskPointReward", Value::of({{"boxId", boxId}}));
}

/*
 * Gives the simulated app its platform functions: storage, secrets and ids come from the `run`
 * that is a parameter around the whole bundle, and most others are fixed answers or shared code.
 */
import type * as Device from '@/platform/device';

import { type AppRun } from './app-run';

/** The run of the app that this copy of the code belongs to. `loadApp` hands it in. */
declare const run: AppRun;

export const { openSqlite, removeSqlite, documents, cache, readSecret, writeSecret, randomUuid } =
  run;

export { announce } from '../support/announce';
export { sha256 } from '../support/random';

/**
 * Read anew at each call, since the story switches it while the app runs.
 */
export const isOnline = async () => run.phone.isOnline;
export const tellBack = () => {};
export const ask = async () => null;
export const isAppActive = () => true;
export const onAppActive = () => () => {};
export const startUpload = null;
export const cacheUri = () => '';
export const serviceAddress = 'http://service/api';

/**
 * The type makes the compiler demand whatever the real device module exports, except
 * `buildNumber`.
 */
const device: Omit<typeof Device, 'buildNumber'> = {
  appVersion: '1.0.0',
  deviceModel: run.phone.name,
  system: 'Android 15',
};
export const { appVersion, deviceModel, system } = device;

export const mayNotify = async () => false;
export const setNotificationChannel = async () => {};
export const postNotification = async () => {};

export { exchange } from '../../src/platform/exchange';
export { leaveNote, takeNote } from '../../src/platform/tab-notes';
export { UnreadablePicture } from '../../src/platform/unreadable-picture';

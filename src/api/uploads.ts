import { currentScopeEpoch } from '@/lib/scope';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { cache } from '@/platform/files';
import { randomUuid } from '@/platform/random';
import { startUpload } from '@/platform/upload';

import { type ApiError, isConnectionLost, networkError, timedOut, unreachable } from './errors';
import { answerMs, post, prepareRequest, readAnswer } from './request';

const CHARACTERS_PER_SECOND = 8000;
const SHORTEST_MS = 60_000;
const LONGEST_MS = 600_000;
const FIRST_PROGRESS_MS = 15_000;

/** How long to wait for a request with these texts. Pictures are texts, too, as base64. */
export function uploadTimeoutMs(texts: (string | null | undefined)[], extraMs = 0): number {
  const length = texts.reduce((sum, text) => sum + (text?.length ?? 0), 0);
  const seconds = Math.ceil(length / CHARACTERS_PER_SECOND);
  return Math.min(LONGEST_MS, Math.max(SHORTEST_MS, seconds * 1000) + extraMs);
}

/** Calls `bark` after `ms`, not counting time in the background. Returns a function to stop it. */
export function foregroundWatchdog(ms: number, bark: () => void): () => void {
  let left = ms;
  let since = 0;
  let timer: ReturnType<typeof setTimeout> | null = null;
  const pause = () => {
    if (timer === null) return;
    clearTimeout(timer);
    timer = null;
    left -= Date.now() - since;
  };
  const run = () => {
    if (timer !== null) return;
    since = Date.now();
    timer = setTimeout(
      () => {
        stop();
        bark();
      },
      Math.max(0, left),
    );
  };
  const leave = onAppActive((active) => (active ? run() : pause()));
  const stop = () => {
    leave();
    pause();
  };
  if (isAppActive()) run();
  return stop;
}

/** Posts a large body, and goes on with it while the app is in the background. */
export async function uploadJsonInBackground<T>(
  to: string,
  body: object,
  timeoutMs: number,
): Promise<T> {
  if (!startUpload || !to) return post<T>(to, body, timeoutMs);
  const { server, headers } = await prepareRequest(to, { body, timeoutMs });
  const file = `upload-${randomUuid()}.json`;
  const text = JSON.stringify(body);
  try {
    await cache.writeText(file, text);
  } catch {
    return post<T>(to, body, timeoutMs);
  }

  let failure: ApiError | null = null;
  let moves = false;
  let stopWaiting = () => {};
  let stopFirst = () => {};
  try {
    const giveUp = (why: ApiError) => {
      failure ??= why;
      upload.cancel();
    };
    const wait = (ms: number) => {
      stopWaiting();
      stopWaiting = foregroundWatchdog(ms, () => giveUp(timedOut()));
    };
    const onProgress = () => {
      moves = true;
      wait(answerMs(timeoutMs, text));
    };
    const upload = startUpload(server + to, file, { headers, onProgress });
    wait(timeoutMs);
    stopFirst = foregroundWatchdog(FIRST_PROGRESS_MS, () => moves || giveUp(unreachable(server)));
    const answer = await upload.done.catch(async (error) => {
      throw failure ?? (await networkError(server, error));
    });
    if (!answer) throw failure ?? timedOut();
    const names = Object.keys(answer.headers);
    const reason = names.find((name) => name.toLowerCase() === 'x-auth-reason');
    return readAnswer<T>(answer.status, answer.body, reason ? answer.headers[reason]! : null);
  } finally {
    stopWaiting();
    stopFirst();
    await cache.remove(file).catch(() => undefined);
  }
}

/** For uploads that may safely arrive twice: a lost connection leads to one more try. */
export async function uploadIdempotent<T>(to: string, body: object, timeoutMs: number): Promise<T> {
  const epoch = currentScopeEpoch();
  try {
    return await uploadJsonInBackground<T>(to, body, timeoutMs);
  } catch (error) {
    // The next account must not send the former account's pictures.
    if (!isConnectionLost(error) || epoch !== currentScopeEpoch()) throw error;
    return uploadJsonInBackground<T>(to, body, timeoutMs);
  }
}

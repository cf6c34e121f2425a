let online = true;
let waiting: (() => void)[] = [];

export function setOnline(now: boolean): void {
  online = now;
  if (!now) return;
  waiting.forEach((tell) => tell());
  waiting = [];
}

export const isOnline = async () => online;

export const backOnline = () => new Promise<void>((resolve) => void waiting.push(resolve));

/** As in a browser, `backOnline` resolves when the service answers again after a failure. */
export const tellBack = () => setOnline(online);

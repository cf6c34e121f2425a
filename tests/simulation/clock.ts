import { setImmediate as nextTurn } from 'node:timers/promises';

interface Alarm {
  at: number;
  act: () => void;
}

/** One clock for phones and service. It stands still until `pass` is called. */
export class Clock {
  private alarms: Alarm[] = [];
  private underWay = 0;

  constructor(public now: number) {}

  /** Returns a function that cancels it. */
  after(ms: number, act: () => void): () => void {
    const alarm = { at: this.now + Math.max(0, ms), act };
    this.alarms.push(alarm);
    return () => void (this.alarms = this.alarms.filter((other) => other !== alarm));
  }

  sleep = (ms: number): Promise<void> => new Promise((wake) => void this.after(ms, wake));

  /** For work that takes real time: the clock stands still until it is done. */
  async during<T>(work: Promise<T>): Promise<T> {
    this.underWay += 1;
    return work.finally(() => (this.underWay -= 1));
  }

  /** Resolves when all work is done that doesn't wait for a later time of this clock. */
  async settle(): Promise<void> {
    do await nextTurn();
    while (this.underWay > 0);
  }

  async pass(ms: number): Promise<void> {
    const end = this.now + ms;
    await this.settle();
    for (;;) {
      const due = this.alarms.filter(({ at }) => at <= end);
      if (due.length === 0) break;
      const next = due.reduce((first, alarm) => (alarm.at < first.at ? alarm : first));
      this.alarms = this.alarms.filter((alarm) => alarm !== next);
      this.now = next.at;
      next.act();
      await this.settle();
    }
    this.now = end;
  }
}

import { setImmediate as nextTurn } from 'node:timers/promises';

interface Alarm {
  at: number;
  act: () => void;
}

/** The one time of phones and service: it stands still until somebody lets it pass. */
export class Clock {
  private alarms: Alarm[] = [];
  private underWay = 0;

  constructor(public now: number) {}

  /** Returns what calls it off. */
  after(ms: number, act: () => void): () => void {
    const alarm = { at: this.now + Math.max(0, ms), act };
    this.alarms.push(alarm);
    return () => void (this.alarms = this.alarms.filter((other) => other !== alarm));
  }

  sleep = (ms: number): Promise<void> => new Promise((wake) => void this.after(ms, wake));

  /** Work that takes real time: no moment passes before it is done. */
  async during<T>(work: Promise<T>): Promise<T> {
    this.underWay += 1;
    return work.finally(() => (this.underWay -= 1));
  }

  /** Until nothing goes on any more that does not wait for a later moment. */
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

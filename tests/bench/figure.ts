const ROUNDS = 9;

/** How many milliseconds the processor works on `act`. Other programs don't count. */
export async function processorTime(act: () => Promise<unknown>): Promise<number> {
  const start = process.cpuUsage();
  await act();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}

export const median = (times: number[]) =>
  [...times].sort((a, b) => a - b)[Math.floor(times.length / 2)]!;

/** Prints a figure, and fails the run when it is worse than promised. */
export function figure(name: string, text: string, isMet: boolean): void {
  console.log(`${isMet ? 'met   ' : 'MISSED'} ${name}: ${text}`);
  if (!isMet) process.exitCode = 1;
}

/** Fails the run if the typical time is more than `mostTimes` times the typical `bare` time. */
export function compareTimes(name: string, times: number[], bare: number[], mostTimes: number) {
  const [took, least] = [median(times), median(bare)];
  const ratio = took / least;
  figure(
    name,
    `${took.toFixed(0)} ms, bare ${least.toFixed(0)} ms: ${ratio.toFixed(2)} times (at most ${mostTimes})`,
    ratio <= mostTimes,
  );
}

/**
 * Compares the time of some work with `bare`, the least that it could take on this machine. Both
 * run in turn, so that a busy moment slows both.
 */
export async function compare(
  name: string,
  act: () => Promise<unknown>,
  bare: () => Promise<unknown>,
  mostTimes: number,
): Promise<void> {
  const times = { act: [] as number[], bare: [] as number[] };
  for (let round = 0; round < ROUNDS; round += 1) {
    times.bare.push(await processorTime(bare));
    times.act.push(await processorTime(act));
  }
  compareTimes(name, times.act, times.bare, mostTimes);
}

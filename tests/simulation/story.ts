import { leaveGap } from '../../service/core/rows';
import { nextDoing } from './doings';
import { Hand, NothingThere } from './hand';
import { Home } from './home';
import { judge, judgeLastCopies } from './judge';
import { type Phone } from './phone';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const MOMENTS = 250;
/** How long nobody does anything. */
const PAUSES = [0, 0, 50, 500, 2 * SECOND, 10 * SECOND, MINUTE, 5 * MINUTE];
/** By then nothing is on its way any more. */
const CALM = 15 * MINUTE;

/**
 * Plays some days of a family, which are the same each time for the same seed. Returns what was
 * lost, and a log of all that happened.
 */
export async function tellStory(
  seed: number,
  followed?: string,
): Promise<Pick<Home, 'log' | 'losses'>> {
  const home = await Home.begin(seed, followed);
  // Errors that the app doesn't catch count as losses.
  const fail = (error: Error) => home.losses.push(`Nobody caught: ${error.stack}`);
  process.on('unhandledRejection', fail);
  try {
    home.weather.isFine = false;
    for (let moment = 0; moment < MOMENTS; moment += 1) await goOn(home);
    await comeToRest(home);
    await judge(home);
    await judgeLastCopies(home);
  } catch (error) {
    home.losses.push(`The story broke off: ${(error as Error).stack}`);
  } finally {
    await home.end();
    process.off('unhandledRejection', fail);
  }
  return home;
}

async function goOn(home: Home): Promise<void> {
  const { chance, clock, phones } = home;
  const phone = chance.pick(phones);
  surprise(home, phone);
  // The story doesn't wait for this, since it never ends if the app is killed meanwhile.
  void takeUp(home, phone);
  await clock.settle();
  home.watchAll();
  await clock.pass(chance.pick(PAUSES));
  home.watchAll();
  if (!chance.maybe(0.03)) return;
  home.note('Good night');
  for (const one of phones) one.kill();
  await clock.pass(9 * HOUR);
  for (const one of phones) home.backUpOrGoBack(one);
}

/** What phones and the service do by themselves. */
function surprise(home: Home, phone: Phone): void {
  const { chance, running } = home;
  const fate = chance.next();
  if (fate < 0.1) phone.isOnline = !phone.isOnline;
  else if (fate < 0.15) phone.killAfter(chance.below(40));
  else if (fate < 0.17) phone.kill();
  else if (fate < 0.19) phone.clockError = chance.below(2 * HOUR) - HOUR;
  else if (fate < 0.21) {
    home.note('The service starts anew');
    leaveGap(running.service);
  }
}

/** Somebody takes the phone and does something. */
async function takeUp(home: Home, phone: Phone): Promise<void> {
  const { chance } = home;
  const app = home.open(phone);
  // The app also syncs whenever it comes to the front.
  void app.sync();
  const hand = new Hand(home, phone);
  const [what, act] = await nextDoing(hand);
  home.note(`${phone.name}${phone.isOnline ? '' : ', offline,'} ${what}`);
  try {
    await act(hand);
    if (chance.maybe(0.7)) void app.sync();
  } catch (error) {
    if (error instanceof NothingThere || error instanceof app.ScopeLeft) return;
    const { message, stack } = error as Error;
    const isTold = error instanceof app.Gone || Object.hasOwn(error as Error, 'status');
    if (isTold) home.note(`${phone.name} is told: ${message}`);
    else home.losses.push(`${phone.name} ${what}: ${stack}`);
  }
}

/** Everybody is online, nobody does anything, and what was on its way has arrived. */
async function comeToRest(home: Home): Promise<void> {
  const { clock, memory, phones, weather } = home;
  home.note('All is calm');
  weather.isFine = true;
  for (const phone of phones) {
    phone.killAfter(Infinity);
    phone.isOnline = true;
  }
  await clock.pass(CALM);
  for (let round = 0; round < 4; round += 1) {
    for (const phone of phones) {
      const app = await home.ready(phone);
      await app.syncFresh();
      await clock.pass(MINUTE);
      memory.watch(phone);
    }
    await home.letIn(await home.ready(home.mum));
  }
}

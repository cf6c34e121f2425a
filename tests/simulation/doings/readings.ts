import { NAMELESS } from '../barcodes';
import { type Doings, type Hand } from '../hand';

/** Logs a reading, which has to reach the service exactly once. */
async function read({ app, book, chance, child, home, phone }: Hand): Promise<void> {
  const [what, who] = [book(), await child()];
  const minutes = chance.below(100_000);
  await home.diary.does('reading', phone, (note) =>
    app.logs.addReadingLog(what, who, minutes, note),
  );
}

/** Logs more readings while the phone hears that its family has become part of another one. */
export async function readOn(hand: Hand): Promise<void> {
  const { chance, home } = hand;
  for (let times = 0; times < 9; times += 1) {
    await home.clock.sleep(chance.below(1000));
    await read(hand).catch(() => undefined);
  }
}

/** Managers change everybody's readings, others their own and those that nobody has signed. */
async function changeable({ app, one, phone }: Hand): Promise<string> {
  const { isManager } = await app.getMyAccess();
  const me = phone.userId();
  const mine = `COALESCE(user_id, '${me}') = '${me}'`;
  return one('reading_logs', 'id', `deleted = 0 AND ${isManager ? 1 : mine}`);
}

/** The same, for a reading that is deleted or moved to another book. */
async function takenBack(hand: Hand): Promise<string> {
  const id = await changeable(hand);
  hand.home.diary.takesBack(hand.one('reading_logs', 'book_id', `id = '${id}'`));
  return id;
}

export const readings = {
  'logs a reading': read,
  'scans a book without a name to log a reading': async ({ app, chance, child, home, phone }) => {
    const guard = app.scopeGuard();
    const childId = await child();
    const { bookId } = await guard(app.resolveScannedIsbn(chance.pick(NAMELESS)));
    const scanAt = phone.now();
    await guard(app.oweReading(bookId, { intent: 'checkin', childId, scanAt }));
    home.diary.promises(phone, bookId, scanAt);
  },
  'corrects a reading': async (hand) =>
    hand.app.logs.updateReadingLog(await changeable(hand), {
      duration_min: hand.chance.below(100_000),
    }),
  'moves a reading to another book': async (hand) =>
    hand.app.logs.updateReadingLog(await takenBack(hand), { book_id: hand.book() }),
  'tells how a child liked it': async (hand) =>
    hand.app.reactions.saveReadingFeedback(await changeable(hand), {
      reaction: hand.chance.pick(hand.app.reactions.REACTIONS),
      reason_text: hand.news(),
    }),
  'deletes a reading': async (hand) => hand.app.logs.deleteReadingLog(await takenBack(hand)),
  'writes down a whole holiday': async (hand) => {
    if (!hand.chance.maybe(0.1)) return;
    for (let day = 0; day < 220; day += 1) await read(hand);
  },
} satisfies Doings;

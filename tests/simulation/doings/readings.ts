import { type Doings, type Hand } from '../hand';

/** A reading that nobody may forget or count twice. */
async function read({ app, book, chance, child, home, phone }: Hand): Promise<void> {
  const [what, who] = [book(), await child()];
  const minutes = chance.below(100_000);
  await home.diary.does('reading', phone, (note) =>
    app.logs.addReadingLog(what, who, minutes, note),
  );
}

/** Managers change everybody's readings, others their own and those that nobody has signed. */
async function changeable({ app, one, phone }: Hand): Promise<string> {
  const { isManager } = await app.getMyAccess();
  const me = phone.userId();
  const mine = `COALESCE(user_id, '${me}') = '${me}'`;
  return one('reading_logs', 'id', `deleted = 0 AND ${isManager ? 1 : mine}`);
}

export const readings = {
  'logs a reading': read,
  'corrects a reading': async (hand) =>
    hand.app.logs.updateReadingLog(await changeable(hand), {
      duration_min: hand.chance.below(100_000),
    }),
  'moves a reading to another book': async (hand) =>
    hand.app.logs.updateReadingLog(await changeable(hand), { book_id: hand.book() }),
  'tells how a child liked it': async (hand) =>
    hand.app.reactions.saveReadingFeedback(await changeable(hand), {
      reaction: hand.chance.pick(hand.app.reactions.REACTIONS),
      reason_text: hand.news(),
    }),
  'deletes a reading': async (hand) => hand.app.logs.deleteReadingLog(await changeable(hand)),
  'writes down a whole holiday': async (hand) => {
    if (!hand.chance.maybe(0.1)) return;
    for (let day = 0; day < 220; day += 1) await read(hand);
  },
} satisfies Doings;

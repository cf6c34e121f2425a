/*
 * Checks that a question which timed out while it queued behind another of the same household is
 * still answered after a second try.
 */
import { testService } from '../test-client';
import { testModel } from '../test-model';
import { askInTime } from './ask-in-time';
import { type Member } from './callers';

test('who tries again while others are being answered gets an answer when it is their turn', async () => {
  // Gets its real function only when the model is asked about the others; calling it then lets
  // that answer through.
  let answerOthers = () => {};
  const model = await testModel({
    others: () => new Promise((resolve) => (answerOthers = () => resolve({ books: [] }))),
    ours: { books: ['Owl Babies'] },
  });
  const { service, signIn, close } = await testService({ model: model.setting });
  const { userId } = await signIn('13800000001');
  const family = 'SELECT family_id AS familyId FROM users WHERE id = ?';
  const who = { ...service.db.get(family, userId), household: 'home' } as Member;
  const ask = (name: string, ms: number) => {
    const question = { name, text: name, schema: {} };
    return askInTime(service, who, question, () => true, performance.now() + ms);
  };
  const others = ask('others', 9000);
  // Gives up after 50 ms, while the others still have the turn.
  const first = await ask('ours', 50);
  // Joins the question that is already waiting and extends its deadline; otherwise it would be
  // dropped unasked when its turn came.
  const again = ask('ours', 9000);
  answerOthers();
  const answers = [first, await others, await again];
  await close();
  await model.close();
  expect(answers).toEqual([null, { books: [] }, { books: ['Owl Babies'] }]);
});

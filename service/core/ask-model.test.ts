import { type Person, testService } from '../test-client';
import { mayAsk } from './ask-model';

const WEEK_MS = 7 * 86_400_000;

test('strangers leave something of the day to those who live there', async () => {
  const { service, clock, signIn, close } = await testService();
  const familyOf = ({ userId }: Person) =>
    service.db.get<{ id: string }>('SELECT family_id AS id FROM users WHERE id = ?', userId)!.id;
  const homes = [await signIn('13800000001'), await signIn('13800000002')].map(familyOf);
  clock.now += WEEK_MS + 86_400_000;
  const strangers = [await signIn('13800000003'), await signIn('13800000004')].map(familyOf);

  const who = (byHomes: number, byStrangers: number, waiting: 'nobody' | 'asked') => {
    service.db.run('DELETE FROM attempts');
    const count = 'INSERT INTO attempts VALUES (?, ?)';
    for (let at = 0; at < byHomes; at += 1) service.db.run(count, `model:${homes[0]}`, clock.now);
    for (let at = 0; at < byStrangers; at += 1)
      service.db.run(count, `model:${strangers[0]}`, clock.now);
    return [homes[1], strangers[1]].map((family) => mayAsk(service, family, waiting));
  };
  expect(who(0, 249, 'nobody')).toEqual([true, true]);
  expect(who(0, 250, 'nobody')).toEqual([true, false]);
  expect(who(300, 100, 'nobody')).toEqual([true, false]);
  expect(who(300, 200, 'nobody')).toEqual([false, false]);
  expect(who(300, 200, 'asked')).toEqual([true, true]);
  expect(who(0, 500, 'asked')).toEqual([true, false]);
  expect(who(500, 500, 'asked')).toEqual([false, false]);
  await close();
});

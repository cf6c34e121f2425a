import { testService } from '../test-client';
import { addSampleFamily } from './family';

test('a first start that is cut short leaves no half of the sample family', async () => {
  const { service, close } = await testService();
  const count = (rows: string) => service.db.all(`SELECT 1 FROM ${rows}`).length;
  const adding = addSampleFamily(service);
  expect(count('users')).toBe(0);
  await adding;
  expect(count(`rows WHERE tab = 'book_locations'`)).toBeGreaterThan(10);
  await close();
});

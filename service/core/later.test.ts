import { testService } from '../test-client';
import { endWhatIsDue, startLater } from './later';

let service: Awaited<ReturnType<typeof testService>>['service'];
let close: () => Promise<void>;

beforeEach(async () => void ({ service, close } = await testService()));
afterEach(() => close());

test('work that fails is given up and leaves nothing behind; the rest still ends', async () => {
  const complaints = jest.spyOn(console, 'error').mockImplementation();
  startLater(service, 'broken', 'a', 0);
  startLater(service, 'sound', 'b', 0);
  const note = (text: string) => service.db.run('INSERT INTO settings VALUES (?, ?)', text, text);
  const endings = {
    broken: () => {
      note('half done');
      throw new Error('broken');
    },
    sound: () => void note('done'),
  };
  endWhatIsDue(service, endings);
  expect(service.db.all('SELECT key FROM settings')).toEqual([{ key: 'done' }]);
  expect(service.db.all('SELECT * FROM later')).toEqual([]);
  expect(complaints).toHaveBeenCalledTimes(1);
});

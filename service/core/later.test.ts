import { testService } from '../test-client';
import { endWhatIsDue, startLater } from './later';

let service: Awaited<ReturnType<typeof testService>>['service'];
let close: () => Promise<void>;

beforeEach(async () => {
  ({ service, close } = await testService());
  // Each start of the service notes some work of its own.
  service.db.run('DELETE FROM later');
});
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

test('on a full disk, what is due waits until there is room', () => {
  const complaints = jest.spyOn(console, 'error').mockImplementation();
  startLater(service, 'large', 'a', 0);
  const endings = {
    large: () => void service.db.run('INSERT INTO settings VALUES (?, ?)', 'a', 'a'.repeat(99_999)),
  };
  const end = (room: number) => {
    service.db.script(`PRAGMA max_page_count = ${room}`);
    endWhatIsDue(service, endings);
    return service.db.get('SELECT length(value) AS size FROM settings');
  };
  expect(end(1)).toBeUndefined();
  expect(String(complaints.mock.lastCall)).toContain('full');
  expect(end(1_000_000)).toEqual({ size: 99_999 });
});

test('nobody waits for all that others have piled up', () => {
  for (let at = 0; at < 40; at += 1) startLater(service, 'slow', `${at}`, 0);
  const slow = () => {
    const start = performance.now();
    while (performance.now() - start < 12);
  };
  const left = [1, 2].map(() => {
    endWhatIsDue(service, { slow });
    return service.db.all('SELECT 1 FROM later').length;
  });
  expect(left).toEqual([20, 0]);
});

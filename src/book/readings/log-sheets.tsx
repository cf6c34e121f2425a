/*
 * Uses one duration sheet for two jobs: logging a new reading, and completing one that lacks its
 * minutes. Both close their sheet first and then hand the work to run.
 */
import { DurationSheet } from '@/log/entry/duration-sheet';

import { useBookPage, useSheet } from '../page/book-page';
import { childOfLog, completeLog, logReading, settleLog } from './log-actions';

/** Asks about a reading that isn't in the log yet. */
export function LogSheet() {
  const { initialMinutes, run } = useBookPage();
  const { visible, close } = useSheet('log');
  return (
    <DurationSheet
      visible={visible}
      initialMinutes={initialMinutes}
      pickDay="today"
      onCancel={() => close()}
      onSubmit={(draft) => {
        close();
        run(logReading, draft);
      }}
    />
  );
}

/** Asks for the minutes that a log still lacks. */
export function FillLogSheet() {
  const page = useBookPage();
  const { child, initialMinutes, run } = page;
  const { visible, need: logId, close } = useSheet('fillLog');
  // The suggested minutes belong to the child now shown, so a log of another child starts without
  // them.
  return (
    <DurationSheet
      visible={visible}
      initialMinutes={childOfLog(page, logId) === child?.id ? initialMinutes : null}
      onCancel={() => {
        close();
        // The reading is logged already, so cancelling still settles it, with null for the
        // minutes.
        run(settleLog, logId);
      }}
      onSubmit={(draft) => {
        close();
        run(completeLog, logId, draft);
      }}
    />
  );
}

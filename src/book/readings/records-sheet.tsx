/*
 * Shows a book's readings in a bottom sheet and swaps them for a form that logs one more.
 * isLogging picks the body, the buttons and the scrolling, so they change together. The form
 * reports its draft through onChange, and submit closes the sheet and hands that draft to
 * logReading.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { useOnOpen } from '@/lib/use-on-open';
import { DurationForm } from '@/log/entry/duration-form';
import { EMPTY_DRAFT, logActionLabel } from '@/log/entry/log-draft';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FadeScroll } from '@/ui/fade-scroll';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { canLogOnce } from '../home/reading-rows';
import { useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';
import { logReading } from './log-actions';
import { logLine } from './log-line';
import { ReadStats } from './read-stat';

/**
 * With 11 logs, the first 8 are listed and the hint counts the other 3.
 */
const SHOWN = 8;

/** The book's readings, and a form for one more. */
export function RecordsSheet() {
  const page = useBookPage();
  const { initialMinutes, run, t } = page;
  const sheet = useSheet('records');
  const [isLogging, setLogging] = useState(false);
  // Kept here and not just in the form, because the sheet's button needs the draft for its label
  // and for submitting.
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  // submit leaves isLogging true, so without this reset the sheet would open on the form the next
  // time.
  useOnOpen(sheet.visible, () => setLogging(false));
  const close = () => sheet.close();
  const submit = () => {
    close();
    run(logReading, draft);
  };
  // Empties the draft before the form appears, so values from an earlier form can't be submitted
  // again.
  const add = () => {
    setDraft(EMPTY_DRAFT);
    setLogging(true);
  };
  // Decides only whether the form can be opened. Once it is open, the buttons stay, even if this
  // turns false.
  const mayLog = canLogOnce(page);
  const action = isLogging
    ? ({ label: logActionLabel(draft, t), icon: 'check', onPress: submit } as const)
    : ({ label: t.bookHome.logOnce, icon: 'plus', onPress: add } as const);
  // Cancel leads from the form back to the list, and from the list out of the sheet. Closing the
  // sheet itself skips that step.
  const back = isLogging ? () => setLogging(false) : close;
  return (
    <BottomSheet
      visible={sheet.visible}
      onClose={close}
      scroll={isLogging}
      avoidKeyboard={isLogging}
      action={isLogging || mayLog ? action : null}
      secondary={
        isLogging || mayLog ? { kind: 'dismiss', label: t.common.cancel, onPress: back } : null
      }
    >
      {isLogging ? (
        <DurationForm
          initialMinutes={initialMinutes}
          pickDay="today"
          onChange={setDraft}
          onSubmit={submit}
        />
      ) : (
        <Records />
      )}
    </BottomSheet>
  );
}

function Records() {
  const page = useBookPage();
  const { access, readStats, logs, t } = page;
  const s = useStyles();
  const { sheet } = useColors();
  return (
    <View style={s.records}>
      <SheetHead title={t.logsTitle} lock={access.isChild ? null : t.notes.privateTag} />
      <ReadStats of={readStats} t={t} />
      <OtherFamilies />
      {logs.length === 0 ? (
        <Text style={s.line}>{t.neverRead}</Text>
      ) : (
        <FadeScroll fadeColor={sheet} containerStyle={s.logs}>
          {logs.slice(0, SHOWN).map((log) => (
            <Text key={log.id} style={s.line}>
              {logLine(page, log)}
            </Text>
          ))}
          {logs.length > SHOWN && <Text style={s.hint}>{t.moreLogsHint(logs.length - SHOWN)}</Text>}
        </FadeScroll>
      )}
    </View>
  );
}

/** How often other families read it. */
function OtherFamilies() {
  const { community, readStats, setHasVolumes, t } = useBookPage();
  const s = useStyles();
  // Without community data the numbers fall back to 0, and then nothing is drawn.
  const { families = 0, avg_reads: reads = 0, avg_minutes: minutes } = community ?? {};
  if (families === 0 || setHasVolumes) return null;
  // Five own readings against an average of 3 get the "more" text, and so does a tie. The text is
  // dropped below if either number is 0.
  const own = readStats.count >= reads ? t.communityMore : t.communityLess;
  return (
    <Text style={s.others}>
      {t.communityText(families, reads, minutes)}
      {readStats.count > 0 && reads > 0 && own}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  records: { gap: 16 },
  logs: { maxHeight: 240 },
  line: {
    paddingVertical: 5,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    fontVariant: ['tabular-nums'],
    color: c.ink2,
  },
  hint: { marginTop: 6, fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  others: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
}));

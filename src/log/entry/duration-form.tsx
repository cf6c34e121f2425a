/*
 * Keeps one reading in state as it is filled in and hands it to the caller as a draft. The rows
 * for day, minutes, page and mode draw from the same entry and send back partial changes, which
 * are merged into it. A change reaches the caller twice: straight from the press or keystroke, and
 * again from an effect once React has rendered. The day rows appear only if a day may be picked;
 * otherwise the entry stays on today and its draft has no time.
 */
import { useEffect, useState } from 'react';
import { Pressable, TextInput, View } from 'react-native';

import { addDays, localDate, parseDay } from '@/lib/day';
import { digitsIn } from '@/lib/digits';
import { useHandler } from '@/lib/use-handler';
import { wholeNumber } from '@/lib/whole-number';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { GoalChip } from '@/ui/goal-chip';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';
import { useTypedDigits } from '@/ui/use-typed-digits';

import {
  atTime,
  clockText,
  type DayChoice,
  draftOf,
  DURATION_PRESETS,
  entryTime,
  latestEarlierDay,
  MAX_MINUTES,
  type LogDraft,
  type LogEntry,
  newEntry,
} from './log-draft';
import { Segments } from './segments';
import { WhenPicker } from './when-picker';

interface DurationFormProps {
  /** Gets the draft at once and whenever it changes. */
  onChange: (draft: LogDraft) => void;
  /** Called when the user presses "done" on the keyboard. */
  onSubmit: () => void;
  /**
   * One of the presets marks its chip, while another number, such as 7, opens the field with "7"
   * typed in. Null starts with nothing chosen.
   */
  initialMinutes?: number | null;
  /** The day to begin with. Without it, no day can be chosen: the reading was just now. */
  pickDay?: 'today' | 'yesterday';
  title?: string;
}

/** How long, how far and on which day somebody read, and whether together or alone. */
export function DurationForm({
  onChange,
  onSubmit,
  initialMinutes = null,
  pickDay,
  title,
}: DurationFormProps) {
  const s = useStyles();
  const t = useStrings();
  // The props count only on the first render. To start over with other minutes or another day, the
  // form has to be mounted again under a new key.
  const [entry, setEntry] = useState(() => newEntry(pickDay ?? 'today', initialMinutes));
  const change = (part: Partial<LogEntry>) => {
    // Merging into the previous state keeps both parts when two changes come before the next
    // render. The direct call after it knows just the entry of the last render, and the effect
    // then tells the merged one.
    setEntry((was) => ({ ...was, ...part }));
    // The effect below would be too late for somebody who types "45" and Enter at once.
    onChange(draftOf({ ...entry, ...part }));
  };

  const draft = draftOf(entry);
  // A draft is a new object on each render, so it is compared as text; a caller that stores the
  // draft and renders again doesn't set the effect off with the same text. The custom flag is
  // included because opening the empty field can leave the draft as it was, with null minutes.
  const told = JSON.stringify([draft, entry.custom]);
  const tell = useHandler(() => onChange(draft));
  // Runs after the first render too, so minutes given at the start reach the caller before
  // anything is pressed.
  useEffect(() => tell(), [told, tell]);

  return (
    <View>
      <SheetTitle numberOfLines={2}>{title ?? t.logPromptTitle}</SheetTitle>
      {pickDay && <DayRows entry={entry} change={change} />}
      <MinuteRows entry={entry} change={change} onSubmit={onSubmit} />
      <PageRow entry={entry} change={change} />
      <View style={s.row}>
        <Text style={s.label}>{t.logPromptMode}</Text>
        <Segments
          label={t.logPromptMode}
          of={[
            { value: 'together', label: t.logsPage.modeTogether },
            { value: 'solo', label: t.logsPage.modeSolo },
          ]}
          chosen={entry.mode}
          onPress={(mode) => change({ mode: mode === entry.mode ? null : mode })}
        />
      </View>
    </View>
  );
}

interface PartProps {
  entry: LogEntry;
  /**
   * Fields left out keep their value, so a row passes just what it changes.
   */
  change: (part: Partial<LogEntry>) => void;
}

/**
 * Chooses the day and, for a day before today, the time. The time wheel writes only the time, so
 * the remembered earlier day survives while yesterday is chosen; the date wheel writes both. With
 * a clock at 2026-03-07, the date wheel runs from 2025-03-07 to 2026-03-05, as today and yesterday
 * have their own segments.
 */
function DayRows({ entry, change }: PartProps) {
  const s = useStyles();
  const lang = useUiLang();
  const { logsPage: t, milestones } = useStrings();
  // One wheel at a time: opening the time closes the date. Null means both are closed.
  const [picker, setPicker] = useState<'date' | 'time' | null>(null);
  const { day, earlierDay, time } = entry;
  const toggle = (kind: 'date' | 'time') => setPicker(picker === kind ? null : kind);

  const choose = (next: DayChoice) => {
    dismissKeyboard();
    // The segment that is chosen already reports its presses too. For an earlier day that opens or
    // closes the date wheel, for the others nothing happens.
    if (next === day) return next === 'earlier' ? toggle('date') : undefined;
    change({ day: next });
    // An earlier day still needs its date, so that wheel opens at once. Today and yesterday are
    // fixed dates, and a wheel left open is closed.
    setPicker(next === 'earlier' ? 'date' : null);
  };
  // Null for today, which hides both the time button and the wheels.
  const at = entryTime(entry);
  const earlier = parseDay(earlierDay);
  return (
    <View style={s.days}>
      <View style={s.dayHead}>
        <Text style={s.label}>{t.manualWhen}</Text>
        {at && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t.fieldTime} ${clockText(at)}`}
            aria-expanded={picker === 'time'}
            hitSlop={8}
            onPress={() => {
              dismissKeyboard();
              toggle('time');
            }}
            style={s.time}
          >
            <Text style={s.timeText}>{`${clockText(at)} ›`}</Text>
          </Pressable>
        )}
      </View>
      <Segments
        grows
        label={t.manualWhen}
        of={[
          { value: 'today', label: t.manualToday },
          { value: 'yesterday', label: t.manualYesterday },
          {
            value: 'earlier',
            label:
              day === 'earlier'
                ? milestones.dateMD(earlier.getMonth() + 1, earlier.getDate())
                : t.dayEarlier,
          },
        ]}
        chosen={day}
        onPress={choose}
      />
      {picker && at && (
        <WhenPicker
          key={picker}
          kind={picker}
          when={picker === 'date' ? atTime(earlier, time) : at}
          min={parseDay(addDays(localDate(), -365))}
          max={parseDay(latestEarlierDay())}
          lang={lang}
          onChange={(when) =>
            change({
              time: { h: when.getHours(), m: when.getMinutes() },
              ...(picker === 'date' && { earlierDay: localDate(when) }),
            })
          }
        />
      )}
      {day === 'earlier' && <Text style={s.note}>{t.outOfStreak}</Text>}
      <View style={s.divider} />
    </View>
  );
}

/**
 * Takes the minutes from a chip or from the field, with the custom flag deciding which one counts.
 * The other value stays in the entry: after "45" is typed and the chip for 10 pressed, the draft
 * says 10, and going back to the field shows "45" again.
 */
function MinuteRows({ entry, change, onSubmit }: PartProps & { onSubmit: () => void }) {
  const s = useStyles();
  const t = useStrings();
  const { custom, customText, preset } = entry;
  // False at first, so a form that begins with 7 minutes shows its field without bringing up the
  // keyboard.
  const [takesFocus, setTakesFocus] = useState(false);
  // Names the custom chip after the typed amount. Text that gives no minutes, such as "0", leaves
  // the chip with its general name.
  const typed = custom ? wholeNumber(customText, MAX_MINUTES) : null;
  return (
    <>
      <Text style={s.description}>{t.logPromptDesc}</Text>
      <View style={s.chips}>
        {DURATION_PRESETS.map((minutes) => {
          // A preset remembered behind the open field isn't marked, so pressing it chooses it.
          // Pressing a marked one clears it, and the minutes become null.
          const active = !custom && preset === minutes;
          return (
            <GoalChip
              key={minutes}
              label={t.durationPreset(minutes)}
              active={active}
              onPress={() => change({ custom: false, preset: active ? null : minutes })}
            />
          );
        })}
        <GoalChip
          label={typed ? t.durationPreset(typed) : t.durationCustom}
          active={custom}
          onPress={() => {
            // Set together with the change that shows the field, because autoFocus matters only
            // when the field is mounted.
            setTakesFocus(true);
            change({ custom: true });
          }}
        />
      </View>
      {custom && (
        <TextField
          autoFocus={takesFocus}
          label={t.minutesPh}
          placeholder={t.minutesPh}
          keyboardType="number-pad"
          returnKeyType="done"
          value={customText}
          onChangeText={(text) => change({ customText: text })}
          onSubmitEditing={onSubmit}
          style={s.custom}
        />
      )}
    </>
  );
}

/**
 * Keeps the page as text in the entry; the number is made in draftOf, where "0012" becomes 12 and
 * "0" becomes null. The 4 below fits the length of MAX_PAGE, 9999, and has to follow it.
 */
function PageRow({ entry, change }: PartProps) {
  const s = useStyles();
  const { ink4 } = useColors();
  const { logPromptPage } = useStrings();
  const typed = useTypedDigits(
    entry.pageText,
    (text) => digitsIn(text, 4),
    (pageText) => change({ pageText }),
  );
  return (
    <View style={s.row}>
      <Text style={s.label}>{logPromptPage}</Text>
      <TextInput
        accessibilityLabel={logPromptPage}
        allowFontScaling={false}
        placeholder="—"
        placeholderTextColor={ink4}
        keyboardType="number-pad"
        returnKeyType="done"
        {...typed}
        style={s.page}
      />
    </View>
  );
}

/**
 * The row style is shared by page and mode, and the label style by those two and the day heading,
 * so a change to either shows in several places.
 */
const useStyles = themedStyles((c) => ({
  days: { marginTop: 16, gap: 10 },
  dayHead: {
    minHeight: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  time: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  timeText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  note: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  divider: { height: 1, marginTop: 6, backgroundColor: c.line },
  description: {
    marginTop: 12,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 12 },
  custom: { marginTop: 12 },
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 14,
  },
  label: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  page: {
    width: 92,
    height: 44,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
    outlineColor: c.accent,
    backgroundColor: c.surface,
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 16,
    color: c.ink,
  },
}));

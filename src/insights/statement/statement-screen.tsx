/*
 * The form on which a statement is set up and issued: the child, the period, the contents and the
 * layout. What is chosen lives in `useStatementForm`, whose result is passed to the parts below;
 * they only show it and call its setters. The screen itself just remembers whether the date sheet
 * is open. Issuing stores the snapshot in memory and opens the preview with its token.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { Pressable, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Limits } from '@/constants/limits';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useAction } from '@/lib/use-action';
import { asChosen } from '@/platform/as-chosen';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { leavePageOr } from '@/ui/leave-page';
import { SectionLabel } from '@/ui/card';
import { FilterChip } from '@/ui/filter-chip';
import { IconChevronRight } from '@/ui/icons';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { Column, Font, Radius, Space, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { DateSheet } from './date-sheet';
import { rangeLabel, STATEMENT_PRESETS } from './periods';
import { keepSnapshot } from './snapshots';
import { type StatementOption, useStatementForm } from './use-statement-form';

const leave = () => leavePageOr('/(tabs)/logs');

/**
 * Taken from the hook's return type, so the parts follow when the hook changes.
 */
type Form = ReturnType<typeof useStatementForm>;

/** A statement of what a child has read, for school. */
export const StatementScreen = () => <StatementForm key={useSignal(scopeEpoch)} />;

/**
 * Keyed by `scopeEpoch` in `StatementScreen`: when that signal changes, React mounts a new form
 * and drops the state of the old one, including an open date sheet.
 */
function StatementForm() {
  const s = useStyles();
  const { statement: t, common } = useStrings();
  const { top } = useSafeAreaInsets();
  const inset = useCapsuleInset();
  // The route may name the child to start with; without it, the hook gets undefined.
  const params = useLocalSearchParams<{ child?: string }>();
  const form = useStatementForm(params.child);
  const [picksDates, setPicksDates] = useState(false);

  // If issuing fails, the error leaves this function before anything is kept or opened.
  const generate = useAction(async (live) => {
    const snapshot = await form.generate();
    // Has to come before the push: the preview looks the token up as it renders and closes if it
    // finds nothing.
    keepSnapshot(snapshot);
    // Asked after the wait, as the user may have moved on by then. The snapshot is kept either
    // way; only the navigation is skipped.
    if (live())
      router.push(`/statement-preview?token=${encodeURIComponent(snapshot.token)}` as Href);
  });
  // `busy` counts too, so that the button keeps showing progress instead of turning into "back"
  // should `mayGenerate` become false during the request. When there is nothing to issue, the
  // button leads back and isn't urgent.
  const ready = form.mayGenerate || generate.busy;
  usePageAction({
    key: 'statement',
    // Issuing a statement is all that the page is for, so no open question of the capsule may take
    // the place of this button.
    urgent: ready,
    busy: generate.busy,
    ...(ready
      ? {
          label: generate.busy ? t.generating : t.generate,
          icon: 'check',
          onPress: generate.run,
        }
      : { label: common.back, icon: 'back', onPress: leave }),
  });

  // A plain function, called and not used as a tag. As a component defined in here it would be a
  // new type on each render, so React would mount its content anew and the class field would lose
  // its focus while typing.
  const section = (label: string, body: ReactNode) => (
    <View style={s.section}>
      <SectionLabel text={label} />
      {body}
    </View>
  );
  // The choice of a reader appears only if there are at least two. The date sheet stays outside
  // the scrolling part and is mounted all the time; `visible` alone opens it.
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader title={t.title} onBack={leave} />
      </View>
      <TypingScroll style={s.content} below={inset}>
        {form.children.length > 1 &&
          section(
            t.reader,
            <View style={s.chips}>
              {form.children.map(({ id, name }) => (
                <FilterChip
                  key={id}
                  label={name}
                  active={id === form.child?.id}
                  onPress={() => form.chooseChild(id)}
                />
              ))}
            </View>,
          )}
        {section(t.period, <PeriodPart form={form} onDates={() => setPicksDates(true)} />)}
        {section(t.content, <ContentPart form={form} />)}
        {section(t.layout, <LayoutPart form={form} />)}
      </TypingScroll>
      <DateSheet
        visible={picksDates}
        onClose={() => setPicksDates(false)}
        period={form.period}
        onEdge={form.setEdge}
      />
    </View>
  );
}

/**
 * The period can be reached in two ways: a preset sets it at once, while the row with the range
 * opens the date sheet without touching the preset here.
 */
function PeriodPart({ form, onDates }: { form: Form; onDates: () => void }) {
  const s = useStyles();
  const c = useColors();
  const { statement: t } = useStrings();
  // `count` may be missing, and the row then shows the range alone. A count of 0 readings is told
  // apart from that: it gets its own text, in the colour for danger.
  const { count, period } = form;
  return (
    <View style={s.period}>
      <View style={s.presets}>
        {STATEMENT_PRESETS.map((preset) => {
          const chosen = preset === form.preset;
          return (
            <Pressable
              key={preset}
              accessibilityRole="button"
              {...asChosen(chosen)}
              onPress={() => {
                // The form learns of the choice first, then "custom" opens the sheet as well. It
                // isn't checked whether the preset was chosen already, so another tap on "custom"
                // opens the sheet again.
                form.choosePreset(preset);
                if (preset === 'custom') onDates();
              }}
              style={[s.preset, chosen && s.chosen]}
            >
              <Text numberOfLines={2} style={[s.presetText, chosen && s.presetChosen]}>
                {t.presets[preset]}
              </Text>
            </Pressable>
          );
        })}
      </View>
      <Pressable accessibilityRole="button" onPress={onDates} style={s.range}>
        <Text style={s.rangeText}>{rangeLabel(period.from, period.to)}</Text>
        <Text numberOfLines={2} style={[s.count, count?.times === 0 && s.none]}>
          {count &&
            (count.times === 0
              ? t.rangeEmpty
              : t.rangeSummary(count.times, count.books, count.minutes))}
        </Text>
        <IconChevronRight size={15} color={c.chevron} />
      </Pressable>
    </View>
  );
}

/**
 * What the statement contains. The switch for signatures is there for A4 only; going to the phone
 * layout hides it but doesn't change its value here.
 */
function ContentPart({ form }: { form: Form }) {
  const s = useStyles();
  const { ink4 } = useColors();
  const { statement: t } = useStrings();
  // Also called as a function. The key ties the value shown and the setter to the same option, so
  // a new switch needs just one more call and a key in `StatementOption`.
  const option = (key: StatementOption, title: string) => (
    <SettingRow
      title={title}
      right={
        <Switch
          accessibilityLabel={title}
          value={form.opts[key]}
          onValueChange={(value) => form.setOption(key, value)}
        />
      }
    />
  );
  return (
    <RowGroup>
      <SettingRow
        title={t.className}
        right={
          <TextInput
            accessibilityLabel={t.className}
            allowFontScaling={false}
            value={form.className}
            onChangeText={form.setClassName}
            placeholder={t.classNamePh}
            placeholderTextColor={ink4}
            maxLength={Limits.statementClass}
            returnKeyType="done"
            style={s.classField}
          />
        }
      />
      {option('minutes', t.showMinutes)}
      {option('signer', t.showSigner)}
      {form.layout === 'a4' && option('signature', t.showSignature)}
    </RowGroup>
  );
}

/**
 * Each layout is a button with a small sketch of a page above its name.
 */
function LayoutPart({ form }: { form: Form }) {
  const s = useStyles();
  const { statement: t } = useStrings();
  // `as const` keeps the keys as the literals "a4" and "phone"; as mere strings they would be too
  // wide a type for a setter that takes only the layouts.
  const layouts = [
    { key: 'a4', title: t.layoutA4, sub: t.layoutA4Sub },
    { key: 'phone', title: t.layoutPhone, sub: t.layoutPhoneSub },
  ] as const;
  // The numbers are the lengths of the sketch's four lines as parts of its inner width. In the A4
  // sketch that is 62 − 2 × 10 − 2 × 1 = 40, so 0.6 gives a line of 24. The first line is the
  // heading, thicker and in the accent colour.
  return (
    <View style={s.layouts}>
      {layouts.map(({ key, title, sub }) => (
        <Pressable
          key={key}
          accessibilityRole="button"
          {...asChosen(key === form.layout)}
          onPress={() => form.setLayout(key)}
          style={[s.layout, key === form.layout && s.chosen]}
        >
          <View style={[s.sketch, key === 'phone' && s.phone]}>
            {[1, 0.6, 0.85, 0.7].map((width, at) => (
              <View
                key={at}
                style={[s.sketchLine, at === 0 && s.sketchHead, { width: `${width * 100}%` }]}
              />
            ))}
          </View>
          <Text style={s.layoutTitle}>{title}</Text>
          <Text style={s.layoutSub}>{sub}</Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * Presets stand three to a row: three times 30% leaves a tenth for two gaps of 8, and a fourth
 * would go beyond 100%. Presets and layouts have a transparent border from the start, so choosing
 * one only colours it and nothing shifts.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  content: { ...Column, gap: Space.sectionGap, paddingTop: 6 },
  section: { gap: 10 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  period: { gap: 10 },
  presets: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  preset: {
    flexBasis: '30%',
    flexGrow: 1,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.accent },
  presetText: {
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
    textAlign: 'center',
  },
  presetChosen: { fontFamily: Font.bold, color: c.ink },
  range: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 50,
    paddingHorizontal: 15,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  rangeText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink },
  count: {
    flex: 1,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
    textAlign: 'right',
  },
  none: { color: c.danger },
  classField: {
    flex: 1.4,
    minWidth: 0,
    height: 32,
    padding: 0,
    fontFamily: Font.regular,
    fontSize: 14,
    color: c.ink,
    textAlign: 'right',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  layouts: { flexDirection: 'row', gap: 12 },
  layout: {
    flex: 1,
    alignItems: 'center',
    padding: 16,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: Radius.card,
    backgroundColor: c.surface,
  },
  sketch: {
    width: 62,
    height: 84,
    gap: 7,
    padding: 10,
    marginBottom: 12,
    borderWidth: 1,
    borderColor: c.hairline,
    borderRadius: 4,
    backgroundColor: c.surfaceAlt,
  },
  phone: { width: 46, borderRadius: 9 },
  sketchLine: { height: 4, borderRadius: 2, backgroundColor: c.track },
  sketchHead: { height: 7, backgroundColor: c.accent },
  layoutTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  layoutSub: {
    marginTop: 2,
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 16,
    color: c.ink3,
    textAlign: 'center',
  },
}));

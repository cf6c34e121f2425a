/*
 * Lets the family set the languages of the planned books: any, only certain ones, or a mix with
 * shares. The setting is derived from `goals` on each render and not kept here. Every control
 * builds a new setting with a helper from `lang-setting`, and `change` turns it back into goals
 * for the parent. The panel moves on only when the parent passes those goals in again. Shelf
 * counts load separately and feed the hints and the offered languages.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import {
  type PlanLang,
  planLangOf,
  type PlanLangSetting,
  planLangToGoals,
  planSplitCounts,
} from '@/lib/plan-lang';
import { useLoad } from '@/lib/use-load';
import { Segments } from '@/log/entry/segments';
import { type Goals } from '@/store/goals';
import { shelfLanguageCounts } from '@/store/shelf-books';
import { IconClose } from '@/ui/icons';
import { GoalChip } from '@/ui/goal-chip';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, type Palette, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import {
  canGive,
  offeredLangs,
  shareOf,
  type ShelfCounts,
  withAdded,
  withChecked,
  withMode,
  withShare,
} from './lang-setting';

/** In the order of the languages in a mix. The last colour is for all further languages. */
export const barColors = (c: Palette) => [c.ability3, c.accent, c.accent3, c.ability1, c.hairline];

/**
 * Stands in until the shelf counts are loaded, so every count reads as 0 at first.
 */
const NONE: ShelfCounts = new Map();

interface PlanLangPanelProps {
  goals: Goals;
  onChange: (change: Pick<Goals, 'lang_mix' | 'en_share'>) => void;
}

/**
 * What both modes get from the panel. `change` expects the complete next setting, not just the
 * part that differs.
 */
interface ModeProps {
  setting: PlanLangSetting;
  counts: ShelfCounts;
  /**
   * Planned sessions a week. One mode compares it with the shelf, the other divides it among the
   * languages.
   */
  times: number;
  change: (setting: PlanLangSetting) => void;
}

/** Which languages the planned books are in. */
export function PlanLangPanel({ goals, onChange }: PlanLangPanelProps) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  const { data: counts = NONE } = useLoad(shelfLanguageCounts);
  const setting = planLangOf(goals.en_share, goals.lang_mix);
  // Bundled once so that both modes read the same setting and write through the same conversion.
  const mode: ModeProps = {
    setting,
    counts,
    times: goals.times_per_week,
    change: (next) => onChange(planLangToGoals(next)),
  };
  return (
    <View style={s.panel}>
      <Segments
        grows
        label={t.langRow}
        of={(['any', 'only', 'mix'] as const).map((value) => ({
          value,
          label: t.langModes[value],
        }))}
        chosen={setting.mode}
        onPress={(next) => next !== setting.mode && mode.change(withMode(setting, next))}
      />
      {setting.mode === 'only' && <OnlyMode {...mode} />}
      {setting.mode === 'mix' && <MixMode {...mode} />}
    </View>
  );
}

/**
 * A checklist of languages. Each row hands its language to `withChecked`, which decides what the
 * next setting is.
 */
function OnlyMode({ setting, counts, times, change }: ModeProps) {
  const s = useStyles();
  const c = useColors();
  const { planPage: t, langBadge } = useStrings();
  // These two have counts of their own under separate keys. They appear together in a caption,
  // which is left out when both are 0.
  const bilingual = counts.get('bilingual') ?? 0;
  const wordless = counts.get('wordless') ?? 0;
  return (
    <>
      <Text style={s.hint}>{t.langOnlyHint}</Text>
      <View style={s.card}>
        {offeredLangs(setting, counts).map((lang, no) => {
          // A row warns when the shelf has fewer books than the week has sessions. With 5
          // sessions, a language with 3 books warns even if unchecked; one with 0 books warns only
          // once it is checked.
          const count = counts.get(lang) ?? 0;
          const checked = setting.langs.includes(lang);
          return (
            <Pressable
              key={lang}
              accessibilityRole="checkbox"
              aria-checked={checked}
              onPress={() => change(withChecked(setting, lang))}
              style={[s.row, no > 0 && s.line]}
            >
              <MIcon
                name={checked ? 'checkBox' : 'checkBoxOutlineBlank'}
                size={22}
                color={checked ? c.accentText : c.ink3}
              />
              <View style={s.texts}>
                <Text style={s.name}>{langBadge[lang]}</Text>
                {count < times && (checked || count > 0) && (
                  <Text style={s.warning}>{t.langFew}</Text>
                )}
              </View>
              <Text style={s.count}>{t.langBooksN(count)}</Text>
            </Pressable>
          );
        })}
      </View>
      {bilingual + wordless > 0 && (
        <Text style={s.caption}>{t.langBiWordless(bilingual, wordless)}</Text>
      )}
      <Text style={s.caption}>{t.langOnlyCaption}</Text>
    </>
  );
}

/**
 * Shows the mix as a bar, a weekly summary and one row per language. The first language has no
 * stepper: its row shows the share that is left for it. The others are raised, lowered or removed
 * with `withShare`. The order of `langs` therefore matters, for the colours as well.
 */
function MixMode({ setting, counts, times, change }: ModeProps) {
  const s = useStyles();
  const { planPage: t, langBadge } = useStrings();
  const colors = barColors(useColors());
  // Languages beyond the palette share its last colour. With five colours, indexes 4 and 5 both
  // get the one at 4. Bar and swatches use the same index, so they match.
  const colorAt = (no: number) => colors[Math.min(no, colors.length - 1)];
  const { langs } = setting;
  // Turns the shares into whole sessions for the summary, whereas the bar is drawn from the shares
  // themselves.
  const sessions = planSplitCounts(times, setting);
  // Returning an empty array drops a language without a session this week, so the summary never
  // lists a zero.
  const parts = langs.flatMap((lang) =>
    sessions[lang] ? t.langWeeklyPart(langBadge[lang], sessions[lang]) : [],
  );
  // One condition for both ways of taking from the rest: it enables the plus buttons and shows the
  // chips for further languages.
  const gives = canGive(setting);
  // Offers only languages that aren't in the mix yet and have at least one book on the shelf.
  // While the counts load, there are none.
  const more = offeredLangs(setting, counts).filter(
    (lang) => !langs.includes(lang) && (counts.get(lang) ?? 0) > 0,
  );
  return (
    <>
      <View style={s.card}>
        <View aria-hidden style={s.bar}>
          {langs.map((lang, no) => (
            <View
              key={lang}
              style={{ flex: shareOf(setting, lang), backgroundColor: colorAt(no) }}
            />
          ))}
        </View>
        <Text style={s.weekly}>{t.langWeekly(times, parts.join(' · '))}</Text>
        {langs.map((lang, no) => (
          <View key={lang} style={[s.row, s.line]}>
            <View style={[s.swatch, { backgroundColor: colorAt(no) }]} />
            <View style={s.texts}>
              <Text style={s.name}>{langBadge[lang]}</Text>
              {no > 0 && lang !== 'en' && (
                <Text style={s.sub}>{t.langShelfN(counts.get(lang) ?? 0)}</Text>
              )}
            </View>
            {no === 0 ? (
              <Text style={s.count}>{`${t.langRest} ${shareOf(setting, lang)}%`}</Text>
            ) : (
              <ShareStepper
                lang={lang}
                share={shareOf(setting, lang)}
                canGrow={gives}
                onStep={(direction) => change(withShare(setting, lang, direction))}
              />
            )}
          </View>
        ))}
      </View>
      {gives && more.length > 0 && (
        <>
          <Text style={s.hint}>{t.langAddMore}</Text>
          <View style={s.chips}>
            {more.map((lang) => (
              <GoalChip
                key={lang}
                dashed
                active={false}
                label={t.langAdd(langBadge[lang], counts.get(lang) ?? 0)}
                onPress={() => change(withAdded(setting, lang))}
              />
            ))}
          </View>
        </>
      )}
      <Text style={s.caption}>{t.langMixCaption}</Text>
    </>
  );
}

/**
 * The stepper knows only the direction of a step. How far the share moves is up to `withShare`.
 */
interface ShareStepperProps {
  lang: PlanLang;
  share: number;
  canGrow: boolean;
  onStep: (direction: 1 | -1) => void;
}

function ShareStepper({ lang, share, canGrow, onStep }: ShareStepperProps) {
  const s = useStyles();
  const { ink2 } = useColors();
  const { planPage: t, langBadge } = useStrings();
  const name = langBadge[lang];
  // At 10% or less, the next step down is presented as removal, with a cross and another label.
  // The press still sends -1; at 20%, the same button shows a minus.
  const ends = share <= 10;
  return (
    <View style={s.stepper}>
      <StepBtn label={ends ? t.langRemove(name) : t.langLess(name)} onPress={() => onStep(-1)}>
        {ends ? <IconClose size={14} strokeWidth={2.2} color={ink2} /> : '−'}
      </StepBtn>
      <Text style={s.share}>{`${share}%`}</Text>
      <StepBtn label={t.langMore(name)} disabled={!canGrow} onPress={() => onStep(1)}>
        +
      </StepBtn>
    </View>
  );
}

interface StepBtnProps {
  label: string;
  disabled?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * A string child is wrapped in `Text`, since React Native can't render bare strings inside a
 * `Pressable`; an icon goes in as it is. The button is 32 wide, and `hitSlop` adds 6 on each side,
 * which makes 44 to touch.
 */
export function StepBtn({ label, disabled = false, onPress, children }: StepBtnProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={6}
      onPress={onPress}
      style={[s.step, disabled && s.disabled]}
    >
      {typeof children === 'string' ? <Text style={s.glyph}>{children}</Text> : children}
    </Pressable>
  );
}

/**
 * `step` is a circle, with a radius of half its 32. The minimum width of `share` keeps the buttons
 * in place when the number gains or loses a digit.
 */
const useStyles = themedStyles((c) => ({
  panel: { gap: 14 },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  caption: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 19, color: c.ink3 },
  card: { paddingHorizontal: 16, borderRadius: Radius.card, backgroundColor: c.surface },
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
  },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  texts: { flex: 1, gap: 1 },
  name: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  warning: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.accentText },
  count: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 19, color: c.ink3 },
  bar: {
    height: 12,
    flexDirection: 'row',
    gap: 2,
    marginTop: 16,
    borderRadius: Radius.pill,
    overflow: 'hidden',
  },
  weekly: {
    marginVertical: 12,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink2,
  },
  swatch: { width: 12, height: 12, borderRadius: 3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  stepper: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  share: {
    minWidth: 44,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  step: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: c.track,
  },
  disabled: { opacity: 0.35 },
  glyph: { fontFamily: Font.medium, fontSize: 17, lineHeight: 21, color: c.ink2 },
}));

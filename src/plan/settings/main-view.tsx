/*
 * Draws the first page of the settings sheet and words each setting's current value as a row.
 * `MainView` picks the title and subtitle for a child's own device, a solo plan or a shared plan,
 * and places the receipt, the focuses and the merge notice above the rows. `settingRows` decides
 * which rows exist and in what order. The page keeps no state: focus changes go to
 * `plan.updateGoals`, and a pressed row reports its view through `onShow`, which leads to the page
 * for that setting.
 */
import { Pressable, View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { type UiStrings } from '@/strings';
import { useServiceOffers } from '@/sync/service-offers';
import { MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { type PlanData } from '../facts/load-plan';
import { listsPerWeek } from '../facts/plan-facts';
import { type PlanState } from '../facts/use-plan';
import { FocusChips } from './focus-chips';
import { planLangSummary } from './lang/lang-setting';
import { type FollowReceipt } from './lists/use-follows';
import { SummaryRow } from './summary-row';
import { type SettingsView } from './use-settings';

interface MainViewProps {
  data: PlanData;
  plan: PlanState;
  solo: boolean;
  isChild: boolean;
  /**
   * Set after lists were newly followed; null hides the receipt.
   */
  receipt: FollowReceipt | null;
  onShow: (view: SettingsView) => void;
  onClose: () => void;
  /**
   * Called when the user dismisses the merge notice; the notice goes once `data.merged` is false.
   */
  onMergedSeen: () => void;
}

/** The first page of the plan's settings: the focuses, and a summary of the other settings. */
export function MainView(props: MainViewProps) {
  const { data, plan, solo, isChild, receipt, onShow } = props;
  const s = useStyles();
  const t = useStrings();
  const { tintInk } = useColors();
  const { planPage, lanes } = t;
  const { child, goals } = data;
  const age = formatAge(child?.birthday, useUiLang());
  const { evaluates } = useServiceOffers();
  const { school } = planPage;
  // The child's own device comes first, so it gets its title whether or not the plan is solo.
  const title = isChild
    ? school.drawerTitleChild
    : solo
      ? school.drawerTitle(child?.name)
      : planPage.drawerTitle;
  // `filter(Boolean)` drops a missing age or hint, so no separator is left hanging: a name and an
  // age alone give "name · age". The hint shows only while the service offers evaluation.
  const sub = solo
    ? school.drawerSub(age)
    : child
      ? [child.name, age, evaluates && planPage.pickHint].filter(Boolean).join(' · ')
      : planPage.noChildSel;
  // The receipt gets null for the name on the child's own device and an empty string if no child
  // is loaded; the two are worded differently. The dividing line is drawn above each row but the
  // first.
  return (
    <View style={s.page}>
      <View>
        <SheetTitle>{title}</SheetTitle>
        <Text style={s.sub}>{sub}</Text>
      </View>
      {receipt && (
        <Receipt
          receipt={receipt}
          childName={isChild ? null : (child?.name ?? '')}
          onSee={props.onClose}
        />
      )}
      <FocusChips
        focuses={goals.focuses}
        solo={solo}
        canAdd={!isChild}
        onChange={plan.updateGoals}
      />
      {solo && data.merged && (
        <View style={s.notice}>
          <MIcon name="info" size={18} color={tintInk} />
          <Text style={s.noticeText}>{lanes.mergedNotice}</Text>
          <Pressable accessibilityRole="button" hitSlop={8} onPress={props.onMergedSeen}>
            <Text style={s.link}>{t.gotIt}</Text>
          </Pressable>
        </View>
      )}
      <View style={s.rows}>
        {settingRows(data, { solo, isChild }, t).map(({ view, ...row }, no) => (
          <View key={view} style={no > 0 && s.line}>
            <SummaryRow {...row} onPress={() => onShow(view)} />
          </View>
        ))}
      </View>
      {!solo && <Text style={s.caption}>{planPage.drawerCaption}</Text>}
    </View>
  );
}

/**
 * Builds the rows as data, so `MainView` can draw them all alike. `view` doubles as the React key,
 * which means that a view may appear only once.
 */
function settingRows(
  data: PlanData,
  { solo, isChild }: { solo: boolean; isChild: boolean },
  t: UiStrings,
) {
  const { child, goals, followed, picks, blocked, contentKnown, lists } = data;
  const { planPage, lanes, bookLists } = t;
  const { school } = planPage;
  const count = followed.length;
  // A followed id without a loaded list adds no title, while `count` still includes it: three
  // followed lists with one not loaded show the number three and two titles.
  const titles = followed.flatMap((id) => lists.find((list) => list.id === id)?.title ?? []);
  // The weekly number is left out in a solo plan, where it cannot be set either.
  const followedValue = solo ? lanes.rowCount(count) : lanes.rowVal(count, listsPerWeek(goals));
  // Returns an array of one row or none, so that the spreads below skip hidden rows without
  // further checks.
  const row = (
    shown: boolean,
    view: SettingsView,
    icon: Parameters<typeof SummaryRow>[0]['icon'],
    label: string,
    value: string,
    sub?: string,
  ) => (shown ? [{ view, icon, label, value, sub }] : []);

  // Outside a solo plan, following needs a child to follow for. With no lists followed, the value
  // says so and the line of titles is empty.
  const list = row(
    solo || !!child,
    'list',
    'formatListNumbered',
    school.listRow,
    count > 0 ? followedValue : school.listRowNone,
    titles.join(bookLists.nameSep),
  );
  // Hidden without picks, so the page of picks is left when its last book is removed.
  const picked = row(
    picks.length > 0 && !isChild,
    'picks',
    'keep',
    planPage.picksLabel,
    planPage.picksVal(picks.length),
  );
  // Shown even when nothing is blocked, as this row is the way to the page where that is chosen.
  // The child's own device does not get it.
  const skip = row(
    contentKnown && !isChild,
    'skip',
    'visibilityOff',
    planPage.skipRow,
    planPage.skipVal(blocked.size),
  );
  // Uses the same summary function as the language tests, so its wording follows the stored goals
  // and not a draft.
  const lang = row(
    solo || !!child,
    'lang',
    'translate',
    planPage.langRow,
    planLangSummary(goals, t),
  );
  const { times_per_week: times, minutes_per_session: minutes } = goals;
  // A solo plan sets only the minutes, after the lists and picks. A shared plan starts with one
  // row for both times and minutes.
  return solo
    ? [
        ...list,
        ...picked,
        ...row(true, 'minutes', 'schedule', school.minutesRow, planPage.minutesVal(minutes)),
        ...skip,
        ...lang,
      ]
    : [
        ...row(true, 'pace', 'schedule', planPage.paceRow, planPage.paceVal(times, minutes)),
        ...list,
        ...picked,
        ...skip,
        ...lang,
      ];
}

interface ReceiptProps {
  receipt: FollowReceipt;
  /** Null on the child's own device. */
  childName: string | null;
  /**
   * `MainView` passes its `onClose` here, so following the link closes the sheet.
   */
  onSee: () => void;
}

function Receipt({ receipt: { title, next, noneAtHome }, childName, onSee }: ReceiptProps) {
  const s = useStyles();
  const { tintInk } = useColors();
  const { lanes: t } = useStrings();
  // A book to read next matters more than the note that none is at home. With neither, the second
  // line is not drawn.
  const detail = next ? t.followedReceiptNext(next) : noneAtHome ? t.followedNoneAtHome : '';
  return (
    <View style={s.notice}>
      <MIcon name="checkCircle" filled size={18} color={tintInk} />
      <View style={s.texts}>
        <Text accessibilityLiveRegion="polite" numberOfLines={2} style={s.receipt}>
          {childName === null ? t.followedReceiptSelf(title) : t.followedReceipt(childName, title)}
        </Text>
        {detail !== '' && (
          <Text accessibilityLiveRegion="polite" numberOfLines={1} style={s.noticeText}>
            {detail}
          </Text>
        )}
      </View>
      <Pressable accessibilityRole="button" hitSlop={8} onPress={onSee}>
        <Text style={s.link}>{`${t.followedReceiptGo} ›`}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `noticeText` grows and shrinks, which keeps the icon and the link beside it in view when the
 * text is long. `rows` hides its overflow so that the rows do not cover the rounded corners.
 */
const useStyles = themedStyles((c) => ({
  page: { gap: 16 },
  sub: { marginTop: 2, fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink3 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 2 },
  receipt: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  noticeText: {
    flexShrink: 1,
    flexGrow: 1,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.tintInk,
  },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  rows: { borderRadius: Radius.card, overflow: 'hidden', backgroundColor: c.surface },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  caption: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));

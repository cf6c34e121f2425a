import { View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { type CapsuleGlyphName } from '@/capsule';
import { Limits } from '@/constants/limits';
import { ageMonthsAt } from '@/lib/day';
import { kvSet } from '@/store/kv';
import { removePlanPick } from '@/store/plan-picks';
import { type UiStrings } from '@/strings';
import { BottomSheet, type SheetAction } from '@/ui/bottom-sheet';
import { openRoute } from '@/ui/open-route';
import { StepperRow } from '@/ui/stepper-row';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { MissingBooksBody } from '../missing/missing-books-body';
import { type MissingBooks, useMissingBooks } from '../missing/use-missing-books';
import { FollowingPanel } from '../picker/following-panel';
import { ListPicker } from '../picker/list-picker';
import { listMissing } from '../picker/picker-rules';
import { useFollowLanes } from '../picker/use-follow-lanes';
import { mergedKey, type PlanData } from '../facts/load-plan';
import { type PlanState } from '../facts/use-plan';
import { PlanLangPanel } from './lang/lang-panel';
import { type NewList, useNewList } from './lists/use-new-list';
import { MainView } from './main-view';
import { MinutesView, PaceView } from './pace-view';
import { PicksView } from './picks-view';
import { SkipView } from './skip-view';
import { SubHeader } from './sub-header';
import { type Settings, type SettingsView } from './use-settings';

interface SettingsSheetProps {
  plan: PlanState;
  data: PlanData;
  settings: Settings;
  access: AccessRecord;
  solo: boolean;
  generating: boolean;
  onGenerate: () => void;
}

/**
 * What the child's plan should be like. Changes are stored at once, except for followed lists,
 * which have a button for that.
 */
export function SettingsSheet(props: SettingsSheetProps) {
  const { plan, data, settings, access, solo } = props;
  const t = useStrings();
  const { follows, view, show } = settings;
  const { child, lists } = data;
  const childId = child?.id ?? null;
  const lanes = useFollowLanes(childId, data.followed, plan.reloadKey, settings.open);
  const missing = useMissingBooks({
    listId: settings.open && view === 'missing' ? settings.missingList : null,
    childId,
    onDone() {
      plan.reload();
      settings.backToLists();
    },
    onLeave: settings.close,
  });
  const newList = useNewList(() => {
    plan.reload();
    show('list');
  });

  const back = backStep(settings);
  const title = viewTitle(view, { t, childName: child?.name, missing });
  const header = view !== 'main' && <SubHeader title={title} onBack={back} />;
  const isTall = view === 'list' || view === 'missing';
  const openList = (id: string) => settings.close(() => openRoute(`/list/${id}`));
  const missesBooks = (ids: readonly string[]) =>
    ids.some((id) =>
      listMissing(
        lists.find((list) => list.id === id),
        lanes,
      ),
    );
  return (
    <BottomSheet
      visible={settings.open}
      onClose={() => (follows.panel.open ? follows.closePanel() : settings.close())}
      onSwipeBack={follows.panel.open ? follows.closePanel : view === 'main' ? undefined : back}
      onClosed={settings.closed}
      avoidKeyboard
      scroll
      fill={isTall}
      header={isTall ? header : undefined}
      overlay={
        view === 'list' && (
          <FollowingPanel
            visible={follows.panel.open}
            onClose={follows.closePanel}
            lists={lists}
            lanes={lanes}
            rows={follows.panel.rows}
            selected={follows.draft.follows}
            onToggle={follows.toggle}
            onOpenList={openList}
            onFill={settings.fillList}
            afterFollowing={!solo && <PerWeek follows={follows} />}
          />
        )
      }
      action={
        view === 'missing'
          ? missing.action
          : view === 'list'
            ? listAction(settings, missesBooks, t)
            : pageAction({ ...props, newList, t })
      }
    >
      {!isTall && header}
      <View key={view}>
        {view === 'list' ? (
          <ListPicker
            lists={lists}
            months={ageMonthsAt(child?.birthday)}
            childId={childId}
            childName={child?.name ?? null}
            followed={follows.draft.follows}
            onToggle={follows.toggle}
            onCreate={
              access.isChild
                ? undefined
                : () => {
                    newList.setTitle('');
                    show('newList');
                  }
            }
            onOpenList={openList}
          />
        ) : view === 'missing' ? (
          <MissingBooksBody
            m={missing}
            listTitle={lists.find(({ id }) => id === settings.missingList)?.title ?? ''}
            header={false}
            peek={false}
          />
        ) : view === 'newList' ? (
          <NewListView newList={newList} />
        ) : (
          <PlanPages {...props} />
        )}
      </View>
    </BottomSheet>
  );
}

const backStep = (settings: Settings) => () => {
  if (settings.view === 'list') settings.leaveLists();
  else if (settings.view === 'newList' || settings.view === 'missing') settings.backToLists();
  else settings.show('main');
};

interface TitleInput {
  t: UiStrings;
  childName: string | undefined;
  missing: MissingBooks;
}

function viewTitle(view: SettingsView, { t, childName, missing }: TitleInput): string {
  const { planPage, lanes, bookLists } = t;
  const titles: Record<SettingsView, string> = {
    main: '',
    pace: planPage.paceTitle,
    minutes: planPage.school.minutesRow,
    skip: planPage.skipLabel,
    lang: planPage.langRow,
    picks: planPage.picksLabel,
    list: lanes.pickerTitle(childName),
    newList: bookLists.newList,
    missing: missing.load.data ? bookLists.missingTitle(missing.items.length) : '',
  };
  return titles[view];
}

interface PageActionInput extends SettingsSheetProps {
  newList: NewList;
  t: UiStrings;
}

function pageAction(input: PageActionInput): SheetAction {
  const { settings, solo, generating, data, newList, t } = input;
  const { planPage, lanes } = t;
  const done = (label: string, onPress: () => void): SheetAction => ({
    label,
    icon: 'check',
    onPress,
  });
  if (settings.view === 'newList') {
    const { isEmpty: disabled, busy, create } = newList;
    return { ...done(lanes.newListCreate, create), disabled, busy };
  }
  if (settings.view === 'picks') return done(planPage.done, () => settings.show('main'));
  if (settings.view !== 'main') return done(planPage.saveSettings, () => settings.show('main'));
  if (solo) return done(planPage.school.saveBtn, () => settings.close());
  const { generating: working, regenerate, generate } = planPage;
  return {
    label: generating ? working : data.plan ? regenerate : generate,
    icon: 'refresh',
    busy: generating,
    onPress: input.onGenerate,
  };
}

function listAction(
  { follows, saveFollows, leaveLists }: Settings,
  missesBooks: (ids: readonly string[]) => boolean,
  { lanes, common }: UiStrings,
): SheetAction {
  const { draft, saved, differs } = follows;
  if (follows.panel.open) {
    const stays = draft.follows.length === 0 && saved.length === 0;
    return {
      label: draft.follows.length > 0 ? common.done : stays ? common.back : lanes.confirmNoFollow,
      icon: stays ? 'back' : 'check',
      busy: follows.busy,
      onPress: () => saveFollows(!stays),
    };
  }
  const open = (label: string, icon: CapsuleGlyphName, ids: readonly string[]): SheetAction => ({
    label,
    icon,
    badge: ids.length > 0 ? String(ids.length) : null,
    badgeMuted: missesBooks(ids),
    onPress: follows.openPanel,
  });
  if (differs) return open(lanes.saveLists, 'save', draft.follows);
  if (saved.length > 0) return open(lanes.adjustFollows, 'tune', saved);
  return { label: common.back, icon: 'back', onPress: leaveLists };
}

function PlanPages({ plan, data, settings, access, solo }: SettingsSheetProps) {
  const { goals, picks } = data;
  const unpick = (bookId: string) => {
    const left = picks.filter(({ book_id }) => book_id !== bookId);
    plan.save({ picks: left }, (childId) => removePlanPick(bookId, childId));
    if (left.length === 0) settings.show('main');
  };
  const seeMerged = () =>
    plan.save({ merged: false }, (childId) =>
      kvSet(mergedKey(childId), '0').catch(() => undefined),
    );

  const { updateGoals } = plan;
  switch (settings.view) {
    case 'pace':
      return <PaceView goals={goals} lastWeek={data.lastWeek} onChange={updateGoals} />;
    case 'minutes':
      return <MinutesView goals={goals} onChange={updateGoals} />;
    case 'skip':
      return <SkipView blocked={data.blocked} save={plan.save} />;
    case 'lang':
      return <PlanLangPanel goals={goals} onChange={updateGoals} />;
    case 'picks':
      return <PicksView picks={data.picks} onRemove={unpick} />;
    default:
      return (
        <MainView
          data={data}
          plan={plan}
          solo={solo}
          isChild={access.isChild}
          receipt={settings.follows.receipt}
          onShow={(view) => (view === 'list' ? settings.openLists() : settings.show(view))}
          onClose={() => settings.close()}
          onMergedSeen={seeMerged}
        />
      );
  }
}

function NewListView({ newList }: { newList: NewList }) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  return (
    <View style={s.newList}>
      <Text style={s.text}>{t.newListDesc}</Text>
      <TextField
        autoFocus
        label={t.titlePlaceholder}
        placeholder={t.titlePlaceholder}
        maxLength={Limits.listTitle}
        returnKeyType="done"
        value={newList.title}
        onChangeText={newList.setTitle}
        onSubmitEditing={newList.create}
      />
    </View>
  );
}

function PerWeek({ follows }: { follows: Settings['follows'] }) {
  const s = useStyles();
  const { lanes: t } = useStrings();
  return (
    <View style={s.perWeek}>
      <StepperRow
        label={t.perWeek}
        value={follows.draft.perWeek}
        min={0}
        max={7}
        format={t.perWeekVal}
        onChange={follows.setPerWeek}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  newList: { gap: 14 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  perWeek: {
    marginTop: 8,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.softCard,
  },
}));

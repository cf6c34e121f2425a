/*
 * Builds the rows about reading: the records, the latest reaction and the plan. They share one
 * gate, which needs a child in the family, a user who has been let in and an identified book. Each
 * row then adds its own conditions and returns null when they fail. Opening sheets goes through
 * the page's sheets, while the plan button toggles the pick directly through run.
 */
import { type ReactElement } from 'react';
import { View } from 'react-native';

import { isChildAccount, signerLabel } from '@/api/family-members';
import { reactionLabel } from '@/log/reaction/texts';
import { type ReactionLog } from '@/store/reactions';
import { IconCalendar, IconClock } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

import { askForReaction, reactionLogId, reactionRows } from '../feelings/reaction-actions';
import { ReactionFace } from '../feelings/reaction-face';
import { type BookPage } from '../page/book-page';
import { HOME_VALUE_LH, HomeRow } from './home-row';
import { togglePick } from './plan-actions';
import { RowIcon } from './row-icon';

/** Whether to show the rows about the children's reading; a family without children has none. */
const hasFamilyRows = ({ access, unidentified }: BookPage) =>
  access.hasChild && !access.pending && !unidentified;

/**
 * A set that has volumes can't be logged as a whole from here, and a child account isn't offered
 * the button even if it may log.
 */
export const canLogOnce = ({ access, held, setHasVolumes }: BookPage): boolean =>
  access.canLog && held && !setHasVolumes && !access.isChild;

export function recordsRow(page: BookPage): ReactElement | null {
  const { held, readStats, logs, readBefore, sheets, t } = page;
  const { count, last_read: last } = readStats;
  // A book the family no longer holds keeps its row while there is a count or a log to look back
  // on.
  if (!hasFamilyRows(page) || (!held && count === 0 && logs.length === 0)) return null;
  // An imported "read before" mark replaces the "never read" text and keeps the row from being
  // dimmed, but it doesn't add to the count or light the icon.
  const before = readBefore && t.importPage.sourceName(readBefore);
  const unread = before ? t.bookHome.readBeforeValue(before) : t.neverRead;
  return (
    <HomeRow
      key="records"
      icon={<RowIcon of={IconClock} lit={count > 0} />}
      label={t.logsTitle}
      value={count > 0 ? t.bookHome.recordsValue(count) : unread}
      dim={count === 0 && !before}
      valueMore={count > 0 && last ? t.bookHome.recordsLast(t.shortDate(last)) : null}
      action={canLogOnce(page) ? t.bookHome.logOnce : null}
      onAction={() => sheets.open('log')}
      onPress={() => sheets.open('records')}
    />
  );
}

export function reactionRow(page: BookPage): ReactElement | null {
  const { access, ownLogs, setHasVolumes, child, sheets, t } = page;
  // A reaction belongs to a reading, so without own logs there is nothing to ask about.
  if (!hasFamilyRows(page) || ownLogs.length === 0 || setHasVolumes) return null;
  const rows = reactionRows(page);
  // The child's own answer is shown rather than one that a grown-up has noted.
  const own = access.isChild ? undefined : rows.find((row) => isChildAccount(row.user_id));
  // If the rows hold a parent's entry first and a child account's second, the second is shown.
  // With no child's answer, or on a child account, the first row is taken.
  const shown = own ?? rows[0];
  // On a child account, whatever is shown counts as the child's own words. For grown-ups it takes
  // an entry made by a child account. The flag selects both the wording and the style of the
  // source line.
  const byChild = !!shown && (access.isChild || !!own);
  const said = shown && reactionLabel(t, shown.reaction ?? '', byChild);
  // Existing reactions can be opened by everyone who sees the row. Without any, the user must be
  // allowed to log and there must be a log to attach the answer to; otherwise the row can't be
  // pressed.
  const canAnswer = rows.length > 0 || (access.canLog && !!reactionLogId(page));
  const open = () => (rows.length > 0 ? sheets.open('feelings') : askForReaction(page));
  return (
    <HomeRow
      key="reaction"
      icon={<ReactionFace of={shown?.reaction ?? null} />}
      label={access.isChild ? t.bookHome.myReaction : t.bookHome.reaction(child?.name)}
      value={said ?? t.reaction.myUnset}
      dim
      valueNode={shown && <ReactionSource page={page} log={shown} byChild={byChild} />}
      trailing={said && <ReactionName text={said} />}
      chevron={canAnswer}
      onPress={canAnswer ? open : undefined}
    />
  );
}

function ReactionName({ text }: { text: string }) {
  const s = useStyles();
  return <Text style={s.name}>{text}</Text>;
}

interface ReactionSourceProps {
  page: BookPage;
  log: ReactionLog;
  byChild: boolean;
}

/** Who recorded the feeling, and when the book was read. */
function ReactionSource({ page, log, byChild }: ReactionSourceProps) {
  const s = useStyles();
  const { access, child, members, t } = page;
  const date = t.shortDate(log.read_at);
  // The pill sets a child's own answer apart for grown-ups. A child sees the plain line with just
  // the date, since naming the author would tell nothing new.
  if (byChild && !access.isChild) {
    return (
      <View style={s.pill}>
        <Text numberOfLines={1} style={s.pillText}>
          {t.feel.childSaidAt(child?.name ?? '', date)}
        </Text>
      </View>
    );
  }
  const text = access.isChild
    ? t.feel.latest(date)
    : t.feel.loggedBy(signerLabel(log, members) ?? '', date);
  return (
    <Text numberOfLines={1} style={s.source}>
      {text}
    </Text>
  );
}

export function planRow(page: BookPage): ReactElement | null {
  const { access, held, child, planPicked, run, sheets, t } = page;
  // Planning needs a held book and its own permission, separate from the one for logging.
  if (!hasFamilyRows(page) || !held || !access.perms.plan) return null;
  const { planIn, planOut, planRemove, planAdd, plan } = t.bookHome;
  return (
    <HomeRow
      key="plan"
      icon={<RowIcon of={IconCalendar} lit={planPicked} />}
      label={plan}
      value={planPicked ? planIn(child?.name) : planOut}
      dim={!planPicked}
      action={planPicked ? planRemove : planAdd}
      actionQuiet={planPicked}
      onAction={() => run(togglePick)}
      onPress={() => sheets.open('plan')}
    />
  );
}

/**
 * The pill and the plain source line both use the home row's value line height, so the row doesn't
 * change height between the two.
 */
const useStyles = themedStyles((c) => ({
  name: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  pill: {
    height: HOME_VALUE_LH,
    alignSelf: 'flex-start',
    justifyContent: 'center',
    maxWidth: '100%',
    paddingHorizontal: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.successTint,
  },
  pillText: { fontFamily: Font.medium, fontSize: 11, lineHeight: 15, color: c.success },
  source: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: HOME_VALUE_LH, color: c.ink3 },
}));

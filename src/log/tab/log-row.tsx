/*
 * Draws one reading as a row: cover, title, a line of details and badges. Whether the viewer may
 * change the reading decides what wraps it: an editable row can be swiped and opens the editor
 * when pressed, while any other leads to its book. Together the rows look like one card, as the
 * first and the last round its corners and each one but the first draws a line above itself.
 */
import { Pressable, View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { companionLabel } from '@/api/family-members';
import { unbroken } from '@/lib/unbroken';
import { type ListedLog } from '@/store/reading-logs';
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { childPhrase, formatLogTime } from '../receipts';
import { type LogData } from './load-log';
import { type OpenRowKeeper, SwipeableRow } from './swipeable-row';

const ROW_RADIUS = 18;

/** Members change their own logs, managers everybody's; a child those of its own device. */
function isEditable(
  log: Pick<ListedLog, 'user_id'>,
  { canLog, isChild }: Pick<AccessRecord, 'canLog' | 'isChild'>,
  { canEditReader, userId }: Pick<LogData, 'canEditReader' | 'userId'>,
): boolean {
  // Without the right to log, not even one's own readings can be changed.
  if (!canLog) return false;
  // The null check comes first, or a missing `userId` would match a log whose `user_id` is null as
  // well.
  if (isChild) return userId !== null && log.user_id === userId;
  // A log without a `user_id` is nobody's own, so anyone who gets this far may change it.
  return canEditReader || !log.user_id || log.user_id === userId;
}

interface LogRowProps {
  log: ListedLog;
  data: LogData;
  access: AccessRecord;
  isFirst: boolean;
  isLast: boolean;
  keeper: OpenRowKeeper;
  onDrag: (dragging: boolean) => void;
  onEdit: (log: ListedLog) => void;
  onDelete: (log: ListedLog) => void;
  onOpenBook: (bookId: string) => void;
}

export function LogRow({ log, data, access, isFirst, isLast, ...props }: LogRowProps) {
  const s = useStyles();
  // The row has a background besides the frame's, because in `SwipeableRow` it lies on top of the
  // buttons and uncovers them as it slides.
  const content = (
    <View style={[s.row, !isFirst && s.line]}>
      <CoverThumb uri={log.cover_url} title={log.title} width={34} radius={5} />
      <LogTexts log={log} data={data} isChild={access.isChild} />
      <Badges log={log} showMode={data.mode === 'all'} />
    </View>
  );
  return (
    <View style={[s.frame, isFirst && s.first, isLast && s.last]}>
      {isEditable(log, access, data) ? (
        <SwipeableRow
          keeper={props.keeper}
          onDrag={props.onDrag}
          onPress={() => props.onEdit(log)}
          onEdit={() => props.onEdit(log)}
          onDelete={() => props.onDelete(log)}
        >
          {content}
        </SwipeableRow>
      ) : (
        <Pressable accessibilityRole="button" onPress={() => props.onOpenBook(log.book_id)}>
          {content}
        </Pressable>
      )}
    </View>
  );
}

/** When, how long, how far, to whom and by whom. */
function metaLine(t: UiStrings, log: ListedLog, { children, members }: LogData, isChild: boolean) {
  const { logsPage } = t;
  // `noChild` appears only if there are children to choose from and the log has no `child_id`. A
  // log with an id but no name gets no text, since it does belong to a child.
  const who = log.child_name
    ? childPhrase(t, log.child_name, log.mode)
    : children.length > 0 && !log.child_id
      ? logsPage.noChild
      : '';
  const companion = companionLabel(log, members);
  // Parts that don't apply are empty strings and vanish in the join, as do a duration or a page of
  // 0. Nothing is put between the parts here, so any separator has to come with their own texts.
  return [
    formatLogTime(log.read_at, t),
    log.duration_min ? logsPage.minutesSuffix(log.duration_min) : '',
    log.page_no ? logsPage.pageSuffix(log.page_no) : '',
    isChild ? '' : who,
    companion ? logsPage.readBy(companion) : '',
  ].join('');
}

function LogTexts({
  log,
  data,
  isChild,
}: Pick<LogRowProps, 'log' | 'data'> & { isChild: boolean }) {
  const s = useStyles();
  const t = useStrings();
  return (
    <View style={s.texts}>
      <Text numberOfLines={1} style={s.title}>
        {log.title}
      </Text>
      <Text numberOfLines={4} style={s.meta}>
        {unbroken(metaLine(t, log, data, isChild))}
      </Text>
    </View>
  );
}

function Badges({ log, showMode }: { log: ListedLog; showMode: boolean }) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  // A log without a `mode` still counts as read together if its note is `coread`. With neither, it
  // gets no mode badge, even though `mode` below falls to `coreadBadge`.
  const hasMode = !!log.mode || log.note === 'coread';
  const mode = log.mode === 'solo' ? t.soloBadge : t.coreadBadge;
  // The mode is worth a badge only under `all`, where both kinds mix.
  const badges = [log.untimed ? t.manualBadge : null, showMode && hasMode ? mode : null];
  return (
    <View style={s.badges}>
      {badges.map(
        (badge) =>
          badge && (
            <Text key={badge} style={s.badge}>
              {badge}
            </Text>
          ),
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  frame: { overflow: 'hidden', backgroundColor: c.surface },
  first: { borderTopLeftRadius: ROW_RADIUS, borderTopRightRadius: ROW_RADIUS },
  last: { borderBottomLeftRadius: ROW_RADIUS, borderBottomRightRadius: ROW_RADIUS },
  row: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    paddingHorizontal: 14,
    backgroundColor: c.surface,
  },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  badges: { alignItems: 'flex-end', gap: 4 },
  badge: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    backgroundColor: c.chipSoft,
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.inkMid,
  },
}));

/*
 * Puts together the main card of the log: rhythm, a hint about yesterday, the reminder offer, the
 * week and the badges. It holds no state of its own; data comes in from the log header, and
 * presses go back through two callbacks. The hint and the offer depend on access and milestones,
 * while the bars and the week's progress are drawn even if the milestones could not be loaded.
 */
import { Pressable, View } from 'react-native';

import { type AccessRecord, keepsLog } from '@/api/access';
import { WELCOME_BACK } from '@/milestones/art';
import { Image } from '@/ui/image';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { REMINDER_ASK_STREAK } from '../../reminder/reading-reminder';
import { type LogData } from '../load-log';
import { BadgesRow } from './badges-row';
import { ReminderOffer } from './reminder-offer';
import { RhythmBlock, rhythmOfLog } from './rhythm-block';
import { ShareButton } from './share-button';
import { WeekBars } from './week-bars';

interface StreakCardProps {
  data: LogData;
  access: AccessRecord;
  /**
   * Reached from the hint about yesterday, which is shown only if keepsLog accepts the access.
   */
  onBackfill: () => void;
  /**
   * Lets the parent take the offer out of the data, which is what makes it disappear from this
   * card.
   */
  onReminderAnswered: () => void;
}

/**
 * Whether to suggest logging a reading for yesterday: none is logged, and it would carry on a
 * streak, or the card counts this week's reading days instead of a streak.
 */
const missesYesterday = (data: LogData): boolean =>
  !!data.milestones &&
  !data.milestones.readYesterday &&
  (rhythmOfLog(data)?.kind === 'back' || data.milestones.canBridgeYesterday);

/** The child's streak and its week. */
export function StreakCard({ data, access, onBackfill, onReminderAnswered }: StreakCardProps) {
  const s = useStyles();
  const { milestones: t, readPage } = useStrings();
  const { reminderOffer, milestones, week } = data;
  // Counts as 0 without milestones, which holds the reminder offer back as long as its threshold
  // is above 0.
  const streak = milestones?.currentStreak ?? 0;
  // A percentage for the bar's width. The divisor is at least 1, so a target of 0 does not divide
  // by zero, and the cap keeps the bar within its track: 3 of 5 gives 60, while 7 of 5 would give
  // 140 and is cut to 100.
  const filled = Math.min(100, (week.done / Math.max(1, week.target)) * 100);
  // The text gets the uncapped figures, so 7 of 5 is still told as such beside a full bar.
  const progress = week.unit === 'minutes' ? readPage.weekMinutes : readPage.weekCount;
  return (
    <Card style={s.card}>
      <RhythmBlock
        data={data}
        share={<ShareButton data={data} access={access} />}
        welcome={<Image source={WELCOME_BACK} contentFit="contain" style={s.welcome} />}
      />
      {keepsLog(access) && missesYesterday(data) && (
        <View style={s.yesterday}>
          <Text style={s.text}>{t.noYesterday}</Text>
          <Pressable accessibilityRole="button" hitSlop={10} onPress={onBackfill}>
            <Text style={s.link}>{`${t.backfill} ›`}</Text>
          </Pressable>
        </View>
      )}
      {keepsLog(access) && reminderOffer && streak >= REMINDER_ASK_STREAK && (
        <ReminderOffer time={reminderOffer} onAnswer={onReminderAnswered} />
      )}
      <WeekBars bars={data.bars} />
      <View style={s.week}>
        <View style={s.track}>
          <View style={[s.fill, { width: `${filled}%` }]} />
        </View>
        <Text style={s.text}>{progress(week.done, week.target)}</Text>
      </View>
      <BadgesRow data={data} access={access} />
    </Card>
  );
}

/**
 * The track takes the width that the progress text leaves, and the fill's percentage refers to
 * that track.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 16 },
  welcome: { width: 56, height: 56 },
  yesterday: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  text: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  week: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  track: { flex: 1, height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: c.track },
  fill: { height: 6, borderRadius: 3, backgroundColor: c.accent },
}));

import { formatAge } from '@/api/current-child';
import { type Child } from '@/store/children';
import { strings } from '@/strings';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';
import { SHARE_URL } from '@/ui/share/share-card';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';

import { type WeekShare } from '../figures/week-share';
import { ShareWallCard } from '../kit/wall-card';

interface WeekShareSheetProps {
  visible: boolean;
  onClose: () => void;
  week: WeekShare | null;
  child: Child | null;
  uiLang: string;
}

const monthAndDay = (day: string) => [Number(day.slice(5, 7)), Number(day.slice(8, 10))] as const;

/** A week's books as a picture. */
export function WeekShareSheet({ visible, onClose, week, child, uiLang }: WeekShareSheetProps) {
  const { weekShare: t, logsPage } = strings(uiLang);
  const width = useShareCardWidth();
  const { prefs, toggle } = useSharePrefs(visible);
  if (!week) return null;

  const name = (prefs.name && child?.name) || null;
  const isLast = week.which === 'last';
  const stats = [
    { key: 'days', value: week.days, label: t.statDays },
    { key: 'reads', value: week.reads, label: t.statReads },
    ...(week.minutes > 0 ? [{ key: 'minutes', value: week.minutes, label: t.statMinutes }] : []),
  ];
  return (
    <ShareSheet
      visible={visible}
      onClose={onClose}
      uiLang={uiLang}
      title={logsPage.shareBtn}
      meta={[isLast ? t.lastWeek : t.thisWeek, name].filter(Boolean).join(' · ')}
      toggles={
        <ShareToggles
          prefs={prefs}
          toggle={toggle}
          hasChild={!!child}
          hasBirthday={!!child?.birthday}
          uiLang={uiLang}
        />
      }
    >
      <ShareWallCard
        width={width}
        uiLang={uiLang}
        name={name}
        age={prefs.age ? formatAge(child?.birthday, uiLang) : null}
        photo={child?.avatar_url ?? null}
        period={t.range(...monthAndDay(week.start), ...monthAndDay(week.end))}
        kicker={isLast ? t.kickerLast : t.kickerThis}
        count={week.books.length}
        unit={t.unitBooks(week.books.length)}
        books={week.books}
        showCovers={prefs.covers}
        stats={stats}
        url={SHARE_URL}
      />
    </ShareSheet>
  );
}

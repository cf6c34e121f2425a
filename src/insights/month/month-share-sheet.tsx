import { formatAge } from '@/api/current-child';
import { strings } from '@/strings';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';

import { SHARE_URL } from '@/ui/share/share-card';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { ShareWallCard } from '../kit/wall-card';
import { monthEnd } from './months';
import { type MonthReport } from './report';

interface MonthShareSheetProps {
  visible: boolean;
  onClose: () => void;
  report: MonthReport | null;
  uiLang: string;
}

/** A month's books as a picture. */
export function MonthShareSheet({ visible, onClose, report, uiLang }: MonthShareSheetProps) {
  const { monthReport: t, weekShare } = strings(uiLang);
  const width = useShareCardWidth();
  const { prefs, toggle } = useSharePrefs(visible);
  if (!report) return null;

  const { child, month, booksRead, days, logs, low, freshBooks } = report;
  const name = (prefs.name && child?.name) || null;
  const hasFresh = !low && freshBooks.length > 0;
  const stats = [
    { key: 'days', value: days, label: weekShare.statDays },
    { key: 'reads', value: logs, label: weekShare.statReads },
    ...(hasFresh ? [{ key: 'fresh', value: freshBooks.length, label: t.shareFresh }] : []),
  ];
  return (
    <ShareSheet
      visible={visible}
      onClose={onClose}
      uiLang={uiLang}
      title={t.shareTitle}
      meta={[t.title(Number(month.slice(5))), name].filter(Boolean).join(' · ')}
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
        age={prefs.age ? formatAge(child?.birthday, uiLang, monthEnd(month)) : null}
        photo={child?.avatar_url ?? null}
        period={month.replace('-', ' · ')}
        kicker={t.shareKicker}
        count={booksRead.length}
        unit={weekShare.unitBooks(booksRead.length)}
        books={booksRead}
        showCovers={prefs.covers}
        stats={stats}
        url={SHARE_URL}
      />
    </ShareSheet>
  );
}

/*
 * Shows the poster in a sheet, with toggles for what it may reveal. The report of a single child
 * is computed here, because it decides whether the toggle for readers is offered at all; a
 * comparison goes on to the poster as input and is computed there.
 */
import { useState } from 'react';

import { useOnOpen } from '@/lib/use-on-open';
import { strings } from '@/strings';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';

import { computeReport } from '../figures/report';
import { type CompareShare, Poster, type SingleShare } from './poster';

interface AnalyticsShareSheetProps {
  visible: boolean;
  onClose: () => void;
  uiLang: string;
  /** Either the insights of one child or a comparison, never both. */
  single: SingleShare | null;
  compare: CompareShare | null;
}

export function AnalyticsShareSheet(props: AnalyticsShareSheetProps) {
  const { visible, onClose, uiLang, single, compare } = props;
  const { analytics: t } = strings(uiLang);
  const width = useShareCardWidth();
  const { prefs, toggle } = useSharePrefs(visible);
  const [wantsReaders, setWantsReaders] = useState(false);
  // The choice to show readers goes back to off when the sheet opens, so it has to be made anew
  // for each picture.
  useOnOpen(visible, () => setWantsReaders(false));

  // Being visible is not enough, as there must also be something to share. Until both hold, no
  // report is computed and no poster is drawn.
  const isShown = visible && !!(single ?? compare);
  const report = isShown && single ? computeReport(single.input, single.range, uiLang) : null;
  const hasReaders = !!report?.taste.readers;
  // Flattening turns a missing child into an empty list and a present one into a list of one, so
  // the toggles can treat both cases like a comparison.
  const children = compare
    ? compare.input.members.map(({ child }) => child)
    : [single?.input.child ?? []].flat();
  const option = {
    label: t.shareReaders,
    sub: t.shareReadersSub,
    value: wantsReaders,
    onChange: setWantsReaders,
  };
  return (
    <ShareSheet
      visible={isShown}
      onClose={onClose}
      uiLang={uiLang}
      title={t.shareTitle}
      meta={t.ranges[(single ?? compare)?.range ?? 'all']}
      toggles={
        <ShareToggles
          prefs={prefs}
          toggle={toggle}
          hasChild={children.length > 0}
          hasBirthday={children.some(({ birthday }) => birthday)}
          hasCovers={false}
          option={hasReaders ? option : undefined}
          uiLang={uiLang}
        />
      }
    >
      {isShown && (
        <Poster
          uiLang={uiLang}
          prefs={prefs}
          single={single}
          report={report}
          showReaders={hasReaders && wantsReaders}
          compare={compare}
          width={width}
        />
      )}
    </ShareSheet>
  );
}

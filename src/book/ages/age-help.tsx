/*
 * Help sheets that take no props: the texts come from `useBookPage`, and whether one is visible
 * comes from `useSheet` under its own key, so code that opens one has to use the same key.
 */
import { InfoSheet } from '@/ui/info-sheet';

import { useBookPage, useSheet } from '../page/book-page';

export function AgeDataSheet() {
  const { t } = useBookPage();
  const { visible, close } = useSheet('ageData');
  const { helpTitle, helpBody } = t.ageReal;
  return (
    <InfoSheet
      visible={visible}
      title={helpTitle}
      body={helpBody}
      cta={t.gotIt}
      onClose={() => close()}
    />
  );
}

export function AgeRuleSheet() {
  const { t } = useBookPage();
  const { visible, close } = useSheet('ageRule');
  return (
    <InfoSheet
      visible={visible}
      title={t.ageHelpTitle}
      body={t.ageHelpBody}
      cta={t.gotIt}
      onClose={() => close()}
    />
  );
}

import { type NoLibrary } from '@/platform/no-library';
import { openHere } from '@/platform/tab';
import { strings } from '@/strings';
import { SplashImage } from '@/ui/brand';

import { StoppedPage } from './stopped-page';

/** The device's language. The user's own choice is in the database, which can't be opened. */
const deviceLanguage = () =>
  Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh') ? 'zh' : 'en';

/** Says why the app can't open its database, for example because another tab has it open. */
export function NoLibraryPage({ why }: { why: NoLibrary['why'] | 'closed' }) {
  const t = strings(deviceLanguage()).noLibrary[why];
  return (
    <StoppedPage
      picture={<SplashImage style={{ width: 140, height: 140 }} />}
      {...t}
      onAgain={openHere}
    />
  );
}

import { type NoLibrary } from '@/platform/no-library';
import { openHere } from '@/platform/tab';
import { strings } from '@/strings';
import { SplashImage } from '@/ui/brand';

import { StoppedPage } from './stopped-page';

/** The device's language. The user's own choice is in the library, which can't be read. */
const deviceLanguage = () =>
  Intl.DateTimeFormat().resolvedOptions().locale.startsWith('zh') ? 'zh' : 'en';

/** The family's library is open in another tab, or the browser can't open it at all. */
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

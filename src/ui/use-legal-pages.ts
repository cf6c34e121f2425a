import { legalUrl, openInAppPage } from '@/api/auth-config';
import { useLoad } from '@/lib/use-load';
import { useUiLang } from './use-strings';

export type LegalPage = 'terms' | 'privacy' | 'childRules';

/**
 * Opens the service's legal pages; false when no address is known. The addresses are found before
 * the tap, because browsers block a page that opens after a wait.
 */
export function useLegalPages(server?: string, key = '') {
  const load = async () => ({
    terms: await legalUrl('terms', server),
    privacy: await legalUrl('privacy', server),
    childRules: await legalUrl('privacy', server, 'children'),
  });
  const urls = useLoad(load, [useUiLang(), server, key].join(' '));
  return async (page: LegalPage): Promise<boolean> => {
    const url = urls.data?.[page];
    if (url) await openInAppPage(url);
    return !!url;
  };
}

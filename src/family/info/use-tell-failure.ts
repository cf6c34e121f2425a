import { errorText } from '@/api/errors';
import { ScopeLeft } from '@/lib/scope';
import { useToast } from '@/ui/toast';

import { type FamilyInfo } from './use-family-info';

/** What failed may have been done all the same, or by somebody else: the service tells. */
export function useTellFailure({ reload }: FamilyInfo) {
  const toast = useToast();
  return (error: unknown): Promise<void> => {
    if (!(error instanceof ScopeLeft)) toast.show(errorText(error), 'error');
    return reload();
  };
}

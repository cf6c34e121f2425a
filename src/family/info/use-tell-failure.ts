import { errorText } from '@/api/errors';
import { ScopeLeft } from '@/lib/scope';
import { useToast } from '@/ui/toast';

import { type FamilyInfo } from './use-family-info';

/**
 * Shows a failure and loads the family again: the change may have been made all the same, or by
 * somebody else.
 */
export function useTellFailure({ reload }: FamilyInfo) {
  const toast = useToast();
  return (error: unknown): Promise<void> => {
    if (!(error instanceof ScopeLeft)) toast.show(errorText(error), 'error');
    return reload();
  };
}

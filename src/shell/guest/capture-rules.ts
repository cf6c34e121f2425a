import { type AccessRecord } from '@/api/access';

export interface CaptureParams {
  mode?: string;
  /** What is photographed. */
  shoot?: string;
}

const OPEN_MODES = ['', 'read', 'lookup'];

/** On a child's own device the camera looks books up, and shelves them where a parent allows it. */
export function mayCapture(
  { isChild, perms }: Pick<AccessRecord, 'isChild' | 'perms'>,
  { mode = '', shoot = '' }: CaptureParams,
): boolean {
  if (!isChild) return true;
  const modeAllowed = OPEN_MODES.includes(mode) || (mode === 'inventory' && perms.inventory);
  return modeAllowed && (shoot === '' || shoot === 'cover');
}

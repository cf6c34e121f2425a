/*
 * Serves the away-scanning page through withGuestWall, applied once at module load.
 */
import { ScanAwayScreen } from '@/scan/away/scan-away-screen';
import { withGuestWall } from '@/shell/guest/with-guest-wall';

export default withGuestWall(ScanAwayScreen);

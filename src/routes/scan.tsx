/*
 * Serves the scan page, also through withGuestWall applied at load.
 */
import { ScanScreen } from '@/scan/screen/scan-screen';
import { withGuestWall } from '@/shell/guest/with-guest-wall';

export default withGuestWall(ScanScreen);

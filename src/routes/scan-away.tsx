import { withGuestWall } from '@/shell/guest/with-guest-wall';
import { UnbuiltScreen } from '@/ui/unbuilt-screen';

export default withGuestWall(UnbuiltScreen);

import { WEB_ROOT } from '../../scripts/build';
import { startService } from '../../service/start';

/** The app and a service of its own, with its data in memory. */
export const startApp = () =>
  startService({ port: 0, data: ':memory:', dev: true, webRoot: WEB_ROOT });

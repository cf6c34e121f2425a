import { WEB_ROOT } from '../../scripts/build';
import { startService } from '../../service/start';

/** The app and a service of its own, with its data in memory; `sample` brings a family along. */
export const startApp = ({ sample = false, dev = true } = {}) =>
  startService({ port: 0, data: ':memory:', dev, sample, webRoot: WEB_ROOT });

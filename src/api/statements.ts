import { post } from './request';
import { type StatementRequest, type StatementSnapshot } from './wire/statements';

export type * from './wire/statements';

/** Has the service sign a statement. Its date is today's in this phone's time zone. */
export const createStatement = (asked: Omit<StatementRequest, 'zone'>) =>
  post<StatementSnapshot>(
    '/statements',
    { ...asked, zone: -new Date().getTimezoneOffset() },
    30_000,
  );

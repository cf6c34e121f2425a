import { post } from './request';
import { type StatementRequest, type StatementSnapshot } from './wire/statements';

export type * from './wire/statements';

/** It is dated by the day that it is where this phone is. */
export const createStatement = (asked: Omit<StatementRequest, 'zone'>) =>
  post<StatementSnapshot>(
    '/statements',
    { ...asked, zone: -new Date().getTimezoneOffset() },
    30_000,
  );

import { post } from './request';
import { type StatementRequest, type StatementSnapshot } from './wire/statements';

export type * from './wire/statements';

export const createStatement = (body: StatementRequest) =>
  post<StatementSnapshot>('/statements', body, 30_000);

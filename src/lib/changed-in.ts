/**
 * What somebody has changed in a form since it was opened. Only that is written: the rest may have
 * changed on another phone meanwhile.
 */
export const changedIn = <Form extends object>(
  form: Form,
  before: { [Name in keyof Form]?: unknown },
): Partial<Form> =>
  Object.fromEntries(
    Object.entries(form).filter(([name, value]) => value !== before[name as keyof Form]),
  ) as Partial<Form>;

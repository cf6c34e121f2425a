/**
 * Keeps secrets in a map in memory; writing null deletes one, and it then reads as null.
 */
const secrets = new Map<string, string>();

export const readSecret = async (name: string) => secrets.get(name) ?? null;

export async function writeSecret(name: string, value: string | null) {
  if (value === null) secrets.delete(name);
  else secrets.set(name, value);
}

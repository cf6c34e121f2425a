import { readFile as read } from 'node:fs/promises';

export const readFile = (path: string): Promise<string> =>
  read(path.replace('file://', ''), 'base64');

/*
 * Takes UUIDs and SHA-256 hashes, as lowercase hex, from Node's crypto.
 */
import { createHash, randomUUID } from 'node:crypto';

export const randomUuid = (): string => randomUUID();

export const sha256 = async (text: string) => createHash('sha256').update(text).digest('hex');

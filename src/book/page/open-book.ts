/*
 * Pushes a book's page, so that going back returns here.
 */
import { router } from 'expo-router';

export const openBook = (id: string): void =>
  router.push({ pathname: '/book/[id]', params: { id } });

/*
 * Shows the article whose `id` stands in the route, and the about article, both through the shared
 * article page.
 */
import { useLocalSearchParams } from 'expo-router';

import { fetchArticle } from '@/api/content';

import { loadAbout } from './app-content';
import { ArticlePage } from './article-page';

export function ArticleScreen() {
  const { id = '' } = useLocalSearchParams<{ id: string }>();
  // Nothing is stored on this path: `receive` is called once, after the fetch, and a failed fetch
  // rejects `load`.
  return (
    <ArticlePage
      pageKey={`article-${id}`}
      load={async (lang, receive) => receive(await fetchArticle(id, lang))}
    />
  );
}

export const AboutQuarloScreen = () => (
  <ArticlePage pageKey="about-quarlo" load={loadAbout} about />
);

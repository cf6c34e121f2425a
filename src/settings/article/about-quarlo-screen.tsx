/*
 * Shows the about article in the shared article page, with branding.
 */
import { loadAbout } from './app-content';
import { ArticlePage } from './article-page';

export const AboutQuarloScreen = () => (
  <ArticlePage pageKey="about-quarlo" load={loadAbout} about />
);

export { ArticleScreen as default } from '@/settings/article/article-screen';

import { type ReactElement } from 'react';
import { type RefreshControlProps, type ScrollViewProps } from 'react-native';

/** What the home tab passes to a page that it shows inside itself, such as the wishlist. */
export interface BodyProps extends Pick<ScrollViewProps, 'onScrollEndDrag'> {
  embedded: true;
  /** What is typed in the tab's search box. */
  query: string;
  onCount: (count: number) => void;
  refreshControl?: ReactElement<RefreshControlProps>;
}

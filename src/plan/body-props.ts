import { type ReactElement } from 'react';
import { type RefreshControlProps, type ScrollViewProps } from 'react-native';

/** What the home tab gives to a page that it shows within its own. */
export interface BodyProps extends Pick<ScrollViewProps, 'onScrollEndDrag'> {
  embedded: true;
  /** What is typed in the tab's search box. */
  query: string;
  onCount: (count: number) => void;
  refreshControl?: ReactElement<RefreshControlProps>;
}

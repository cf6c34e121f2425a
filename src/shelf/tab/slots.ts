import { type ReactElement, type ReactNode, type Ref } from 'react';
import { type RefreshControlProps, type ScrollViewProps } from 'react-native';

import { slot } from '@/lib/slot';
import { UnbuiltScreen } from '@/ui/unbuilt-screen';
import { type PageActionSpec } from '@/ui/use-page-action';

/** What the shelf tab gives to a sub-tab that another area draws. */
export interface BodyProps extends Pick<ScrollViewProps, 'onScrollEndDrag'> {
  /** Drawn within the tab's own page. */
  embedded: true;
  /** What is typed in the tab's search box. */
  query: string;
  onCount: (count: number) => void;
  refreshControl?: ReactElement<RefreshControlProps>;
}

export interface WishBodyProps extends BodyProps {
  /** What the capsule offers while the list is being tidied. */
  onTidyAction: (action: PageActionSpec | null) => void;
}

export interface ListsBody {
  openCreate: () => void;
}

export interface ListsBodyProps extends BodyProps {
  handle: Ref<ListsBody>;
}

/** Drawn by the areas that own them; the root layout fills them in. */
export const wishlistBody = slot<(props: WishBodyProps) => ReactNode>(UnbuiltScreen);
export const bookListsBody = slot<(props: ListsBodyProps) => ReactNode>(UnbuiltScreen);

/** Told once the first shelf has been drawn: the splash may go. */
export const homeReady = slot((): void => {});

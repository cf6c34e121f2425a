/** Requests and facts that the page's address can carry. */
export type BookParams = Partial<
  Record<
    | 'justLogged'
    | 'noted'
    | 'poster'
    | 'fillLog'
    | 'nameIt'
    | 'report'
    | 'via'
    | 'listing'
    | 'scanned'
    | 'setIsbn'
    | 'shootBox'
    | 'askLeave',
    string
  >
>;

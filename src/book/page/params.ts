/** What an address may ask the page to do or to know. */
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

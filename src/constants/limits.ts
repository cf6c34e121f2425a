/**
 * The longest input of every field, in UTF-16 units as text inputs count them. `maxChildren` is a
 * number of profiles; `childNameWidth` is a display width too.
 */
export const Limits = {
  maxChildren: 6,
  proposalValue: 200,
  proposalPages: 4,
  proposalPrice: 32,
  proposalPubdate: 16,
  proposalProducer: 100,
  proposalTranslator: 200,
  feedbackBody: 2000,
  exportEmail: 255,
  statementClass: 40,
  displayName: 20,
  familyName: 20,
  childNameWidth: 20,
  relation: 12,
  locationName: 30,
  locationMark: 30,
  listTitle: 100,
  setTitle: 40,
  listDesc: 2000,
  listNote: 500,
  bookTitle: 200,
  wishReplyNote: 200,
  reportWhere: 60,
  focus: 20,
  word: 64,
  search: 100,
  password: 64,
  account: 255,
} as const;

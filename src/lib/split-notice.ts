interface NoticeParts {
  title: string;
  detail: string | null;
}

const CLOSING: Record<string, string> = {
  '《': '》',
  '〈': '〉',
  '「': '」',
  '『': '』',
  '“': '”',
  '（': '）',
  '(': ')',
};

const SHORTEST_TITLE = 4;

/** Splits a one-line notice into a title and a detail, at its first comma or full stop. */
export function splitNotice(notice?: string | null): NoticeParts {
  const text = (notice ?? '').trim();
  const open: string[] = [];
  let quoted = false;
  for (let at = 0; at < text.length; at++) {
    const char = text[at]!;
    if (char === '"') quoted = !quoted;
    else if (CLOSING[char]) open.push(CLOSING[char]);
    else if (char === open.at(-1)) open.pop();
    else if (open.length === 0 && !quoted && at >= SHORTEST_TITLE && splits(text, at)) {
      const detail = text.slice(at + 1).trim();
      if (detail) return { title: text.slice(0, at), detail };
    }
  }
  return { title: text, detail: null };
}

/** Whether the text may be split at this sign. "10,000 books" stays whole. */
const splits = (text: string, at: number) =>
  '，,。;；'.includes(text[at]!) && !/^\d,\d/.test(text.slice(at - 1, at + 2));

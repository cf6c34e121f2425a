import { useState } from 'react';

export interface TitleRow {
  /** Stays with the row, wherever it moves to. */
  key: number;
  /** The volume's number, if the row came with one. */
  no: number | null;
  title: string;
}

let lastKey = 0;

export const titleRow = (title = '', no: number | null = null): TitleRow => ({
  key: ++lastKey,
  no,
  title,
});

export const emptyRows = (count: number): TitleRow[] =>
  Array.from({ length: Math.max(0, count) }, () => titleRow());

/** The rows that have a title. */
export const filledRows = (rows: TitleRow[]): TitleRow[] =>
  rows.filter(({ title }) => title.trim()).map((row) => ({ ...row, title: row.title.trim() }));

/** A list of titles that is being typed. */
export function useTitleList() {
  const [rows, setRows] = useState<TitleRow[]>([]);
  const [focusKey, setFocusKey] = useState<number | null>(null);
  return {
    rows,
    focusKey,
    begin(first: TitleRow[], { focus = false } = {}) {
      setRows(first);
      setFocusKey(focus ? (first[0]?.key ?? null) : null);
    },
    /** For answers that come while the user types: `change` gets the rows as they are by then. */
    change: setRows,
    type: (key: number, title: string) =>
      setRows((before) => before.map((row) => (row.key === key ? { ...row, title } : row))),
    remove: (key: number) => setRows((before) => before.filter((row) => row.key !== key)),
    add() {
      const row = titleRow();
      setRows((before) => [...before, row]);
      setFocusKey(row.key);
    },
  };
}

export type TitleList = ReturnType<typeof useTitleList>;

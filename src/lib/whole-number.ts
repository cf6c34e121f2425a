/** What was typed into a field for numbers: null for nothing, for 0 and for more than `max`. */
export function wholeNumber(text: string, max = Infinity): number | null {
  const number = parseInt(text, 10);
  return number > 0 && number <= max ? number : null;
}

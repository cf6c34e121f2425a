/** The last digit of a barcode, calculated from the twelve before it. */
export function lastDigitOf(digits: string): number {
  const sum = [...digits].reduce((total, digit, at) => total + Number(digit) * (at % 2 ? 3 : 1), 0);
  return (10 - (sum % 10)) % 10;
}

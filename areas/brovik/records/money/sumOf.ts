/** Adds up amounts in naira, as records have them. In whole kobo, so that long sums are right. */
export const sumOf = <Row>(rows: readonly Row[], amountOf: (row: Row) => number): number =>
  rows.reduce((kobo, row) => kobo + Math.round(amountOf(row) * 100), 0) / 100;

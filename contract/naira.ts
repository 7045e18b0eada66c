/** An amount as people in Nigeria write it: ₦12,500, and ₦1,250.50 if there are kobo. */
export const naira = (amount: number): string =>
  `₦${amount.toLocaleString('en-NG', {
    minimumFractionDigits: Number.isInteger(amount) ? 0 : 2,
    maximumFractionDigits: 2,
  })}`;

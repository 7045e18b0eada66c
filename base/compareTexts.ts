/**
 * Sorts names as people would. Created once: `localeCompare` would load the language for each
 * comparison.
 */
export const compareTexts = new Intl.Collator().compare;

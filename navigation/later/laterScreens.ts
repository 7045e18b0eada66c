/**
 * Titles of the screens that aren't built yet. To build one, replace the file of that name and remove
 * its line here. Missing buttons and sections can be found by the words "later version".
 */
export const laterScreens = {
  KelboCreateBusiness: 'Business application',
} as const;

export type LaterScreen = keyof typeof laterScreens;

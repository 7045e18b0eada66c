/** Only browsers show one. */
export const showPageTitle = (_title: string, _order: number) => () => {};

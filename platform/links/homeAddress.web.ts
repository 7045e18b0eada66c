/**
 * For Home in the place of a link that may not open yet: the router leaves the link's address in the
 * browser's history, and going back would open it again.
 */
export const writeHomeAddress = (): void => history.replaceState(history.state, '', '/');

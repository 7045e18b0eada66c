/**
 * A part of the address that a page was opened with. It goes from the address, so that the router
 * doesn't see it and a reload doesn't repeat it.
 */
export function takeFromAddress(name: string): string | null {
  const address = new URL(location.href);
  const value = address.searchParams.get(name);
  if (value !== null) {
    address.searchParams.delete(name);
    history.replaceState(history.state, '', address);
  }
  return value;
}

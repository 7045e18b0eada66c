/**
 * State that a page has as long as it lives, for parts of it that open and close. Each page makes its
 * own when it is first asked for:
 *
 *     const financeForm = pageState(() => createStore(() => ({ search: '' })));
 *
 *     financeForm(page).setState({ search: 'naira' });
 */
export function pageState<State>(create: () => State): (page: object) => State {
  const made = new WeakMap<object, State>();
  return (page) => {
    const state = made.get(page) ?? create();
    made.set(page, state);
    return state;
  };
}

import type { ListedSlice, Workspace } from './workspace.types';

type Change<State> = Partial<State> | ((now: State) => Partial<State>);

export interface Slice<State extends object> extends ListedSlice {
  of(workspace: Workspace): State;
  /** Takes the new values of some fields, or a function of the state at that moment. */
  change(workspace: Workspace, change: Change<State>): void;
}

/**
 * A part of the workspace's state:
 *
 *     export const staff = slice('staff', () => ({ members: [] as Member[], search: '' }), ['members']);
 *
 *     staff.of(workspace).members;
 *     staff.change(workspace, ({ members }) => ({ members: [...members, added] }));
 *     const members = useSlice(staff, (now) => now.members); // in a screen
 */
export const slice = <State extends object>(
  name: string,
  initial: () => State,
  kept: readonly (keyof State & string)[] = [],
): Slice<State> => {
  const stateOf = (states: Record<string, object>) => states[name] as State;
  return {
    name,
    initial,
    kept,
    of: ({ store }) => stateOf(store.getState()),
    change: ({ store }, change) =>
      store.setState((states) => {
        const now = stateOf(states);
        return { [name]: { ...now, ...(typeof change === 'function' ? change(now) : change) } };
      }),
  };
};

/** A slice's list, as the place where the records of a kind show. */
export const listIn = <State extends object, Name extends keyof State>(
  { of, change }: Slice<State>,
  name: Name,
) => ({
  of: (workspace: Workspace): State[Name] => of(workspace)[name],
  set: (workspace: Workspace, records: State[Name]): void =>
    change(workspace, { [name]: records } as unknown as Partial<State>),
});

import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { repeatable } from '@/base/async';
import { isFields, isSame } from '@/base/fields';
import { files } from '@/platform/storage/files';
import { useAppStore } from './appStore';
import { draftsKey } from './storedKeys';

/** By person and form. `undefined`: it was sent or thrown away. */
const drafts = createStore<Readonly<Record<string, unknown>>>(() => ({}));

const unsaved = new Set<string>();

const save = repeatable(async () => {
  for (const name of unsaved) {
    unsaved.delete(name);
    const draft = drafts.getState()[name];
    const entry = draftsKey.of(name);
    await (draft === undefined ? entry.remove() : entry.set(draft)).catch((error) => {
      console.warn('[Drafts] not saved', error);
    });
  }
});

function change(name: string, draft: unknown): void {
  drafts.setState({ [name]: draft });
  unsaved.add(name);
  void save();
}

const nameOf = (form: string) => `${useAppStore.getState().user?.ovUserId ?? ''}:${form}`;

/** These are for what works with a form without drawing it. Null: nothing was typed. */
export async function readDraft<Value>(form: string): Promise<Value | null> {
  const name = nameOf(form);
  await restore(name);
  return (drafts.getState()[name] as Value | undefined) ?? null;
}

export const keepDraft = (form: string, draft: unknown): void => change(nameOf(form), draft);

export const dropDraft = (form: string): void => change(nameOf(form), undefined);

/** What was typed while the phone read counts more. */
async function restore(name: string): Promise<void> {
  if (name in drafts.getState()) return;
  const stored = await draftsKey.of(name).get();
  // The draft may name pictures.
  if (stored !== null) await files.restore();
  if (stored !== null && !(name in drafts.getState())) drafts.setState({ [name]: stored });
}

/**
 * Like `useState`, for what people type: it is still there after a look at something else, and after the
 * phone has ended the app. The name tells the form and its record:
 *
 *     const [note, setNote, dropNote] = useDraft(`sublet-note:${sublet.id}`, '');
 *
 * Drop it within the task that sends it, as the screen may be gone by then, or when somebody throws it away.
 */
export function useDraft<Value>(form: string, initial: Value) {
  const me = useAppStore(({ user }) => user?.ovUserId ?? '');
  const name = `${me}:${form}`;
  useEffect(() => {
    restore(name).catch((error) => console.warn('[Drafts] not read', error));
  }, [name]);

  const draft = useStore(drafts, (now) => now[name]);
  const valueOf = (typed: unknown): Value => {
    if (typed === undefined) return initial;
    // Fields that came with a newer version of the app begin as in a new form.
    return (isFields(initial) && isFields(typed) ? { ...initial, ...typed } : typed) as Value;
  };
  const setDraft = (next: Value | ((now: Value) => Value)): void => {
    const now = valueOf(drafts.getState()[name]);
    const typed = next instanceof Function ? next(now) : next;
    change(name, isSame(typed, initial) ? undefined : typed);
  };
  return [valueOf(draft), setDraft, () => change(name, undefined)] as const;
}

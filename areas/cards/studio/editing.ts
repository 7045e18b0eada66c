import type {
  BcgEditorOperation,
  BcgEditorSession,
  SideAction,
  SideOperations,
} from '@/contract/cards/editor';
import type { BcgCardRecord } from '@/contract/cards/records';
import { dropDraft, readDraft } from '@/store/useDraft';
import { editor, save, step } from '../service/cards';
import {
  currentDocument,
  currentFace,
  errorText,
  isBusy,
  type Studio,
  showNewest,
  tell,
  workOnCard,
} from './studio';
import { noWords, stepsFor, type TypedWords, wordsOf } from './typedWords';

/** Takes a session over unless its card was left, or a newer one is here already. */
function adopt({ store }: Studio, cardId: string, session: BcgEditorSession): boolean {
  const state = store.getState();
  const isOpen = state.card?.id === cardId && Boolean(state.session);
  if (!isOpen || session.editRevision < (state.session?.editRevision ?? 0)) return false;
  store.setState({ session });
  return true;
}

/** Sends one change of the open card; a second one is dropped while it is on its way. */
export async function runEditorOperation(
  studio: Studio,
  operation: BcgEditorOperation,
): Promise<boolean> {
  const { card, session } = studio.store.getState();
  if (!card || !session) return false;
  let isAccepted = false;
  await workOnCard(studio, async () => {
    tell(studio, '');
    try {
      const reply = await step(card.id, session.editRevision, operation);
      isAccepted = adopt(studio, card.id, reply.session);
    } catch (error) {
      // The change may have arrived without its answer, or another phone was faster.
      await editor(card.id).then(
        (reply) => adopt(studio, card.id, reply.session),
        () => {},
      );
      if (studio.store.getState().card?.id === card.id) throw error;
    }
  });
  return isAccepted;
}

/** A change of the side that shows. */
export const runSideOperation = <Action extends SideAction>(
  studio: Studio,
  action: Action,
  fields: SideOperations[Action],
): Promise<boolean> => {
  const { side } = studio.store.getState();
  return runEditorOperation(studio, { action, side, ...fields } as BcgEditorOperation);
};

/** The same for what adds elements: these are selected then, ready for the tools. */
export async function addToSide<Action extends SideAction>(
  studio: Studio,
  action: Action,
  fields: SideOperations[Action],
): Promise<boolean> {
  const idsNow = () => currentFace(studio.store.getState())?.elements.map(({ id }) => id) ?? [];
  const before = new Set(idsNow());
  if (!(await runSideOperation(studio, action, fields))) return false;
  studio.store.setState({ selection: idsNow().filter((id) => !before.has(id)) });
  return true;
}

/** Puts words that are still in their field on the card. */
export async function sendTypedWords(studio: Studio, { id }: BcgCardRecord): Promise<void> {
  const words = await readDraft<TypedWords>(wordsOf(id));
  const document = currentDocument(studio.store.getState());
  if (!words || !document) return;
  for (const operation of stepsFor({ ...noWords, ...words }, document)) {
    const { session } = studio.store.getState();
    const reply = await step(id, session?.editRevision ?? 0, operation);
    if (!adopt(studio, id, reply.session)) return;
  }
  dropDraft(wordsOf(id));
}

/** The open card with all its changes saved, or null without one. */
export async function ensureSaved(studio: Studio): Promise<BcgCardRecord | null> {
  const { card: open } = studio.store.getState();
  if (open) await sendTypedWords(studio, open);
  const { card, session } = studio.store.getState();
  if (!card || !session?.dirty) return card;
  const saved = await save(card.id, session.editRevision);
  if (studio.store.getState().card?.id === card.id) studio.store.setState(saved);
  return saved.card;
}

/** Looks for changes from another phone, or from another page of this one. */
export async function recoverSession(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card || isBusy(studio)) return;
  try {
    const { session } = await editor(card.id);
    const state = studio.store.getState();
    const isNews = session.editRevision > (state.session?.editRevision ?? 0);
    if (isBusy(studio) || state.card?.id !== card.id || !isNews) return;
    await showNewest(studio);
    tell(studio, 'Your latest private card edits have been recovered.');
  } catch (error) {
    const reason = errorText(error);
    tell(studio, `Draft recovery unavailable: ${reason}. Use Retry after reconnecting.`);
  }
}

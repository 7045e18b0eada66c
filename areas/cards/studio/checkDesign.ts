import { analyze } from '../service/cards';
import { sendTypedWords } from './editing';
import { type Studio, tell, workOnCard } from './studio';

/** Asks the server what keeps people from reading the card, in the design as it is now. Nothing is saved. */
export async function checkWarnings(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    await sendTypedWords(studio, card);
    const { warnings = [], recommendations = [] } = await analyze(card.id);
    const { session } = studio.store.getState();
    studio.store.setState({ warnings, recommendations });
    const checked = session?.dirty ? 'your unsaved changes' : `revision ${card.version}`;
    tell(studio, `${warnings.length} design warnings on ${checked}`);
  });
}

import { analyze } from '../service/cards';
import { ensureSaved } from './editing';
import { type Studio, tell, workOnCard } from './studio';

/** Asks the server what keeps people from reading the card, in the design as it is now. */
export async function checkWarnings(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    const saved = await ensureSaved(studio);
    if (!saved) return;
    const { warnings = [], recommendations = [] } = await analyze(saved.id);
    studio.store.setState({ warnings, recommendations });
    tell(studio, `${warnings.length} design warnings on revision ${saved.version}`);
  });
}

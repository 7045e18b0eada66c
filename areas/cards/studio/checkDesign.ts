import { analyze } from '../service/cards';
import { ensureSaved } from './editing';
import { during, type Studio, tell } from './studio';

/** Asks the server what keeps people from reading the card, in the design as it is now. */
export async function checkWarnings(studio: Studio): Promise<void> {
  const { card, isBusy } = studio.store.getState();
  if (!card || isBusy) return;
  await during(studio, 'isBusy', async () => {
    const saved = await ensureSaved(studio);
    if (!saved) return;
    const { warnings = [], recommendations = [] } = await analyze(saved.id);
    studio.store.setState({ warnings, recommendations });
    tell(studio, `${warnings.length} design warnings on revision ${saved.version}`);
  });
}

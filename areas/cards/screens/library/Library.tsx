import { useState } from 'react';

import { BcgBusinessCardWizard } from '../company/BcgBusinessCardWizard';
import { BcgExistingCardWizard } from './BcgExistingCardWizard';
import { newDraft } from './draft';
import { TemplatePages } from './TemplatePages';

export type CreationWay = 'templates' | 'business' | 'existing';

/** The person's cards, and three ways to a new one. */
export function Library() {
  const [way, setWay] = useState<CreationWay>('templates');
  const [draft, setDraft] = useState(newDraft);
  const choice = { way, onChoose: setWay };
  if (way === 'business') return <BcgBusinessCardWizard choice={choice} />;
  if (way === 'existing') return <BcgExistingCardWizard choice={choice} />;
  return <TemplatePages draft={draft} onChange={setDraft} choice={choice} />;
}

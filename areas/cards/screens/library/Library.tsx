import { useState } from 'react';

import { useDraft } from '@/store/useDraft';
import { BcgBusinessCardWizard } from '../company/BcgBusinessCardWizard';
import { BcgExistingCardWizard } from './BcgExistingCardWizard';
import { newDraft } from './draft';
import { TemplatePages } from './TemplatePages';
import type { CreationWay } from './WayChoice';

/** The person's cards, and three ways to a new one. */
export function Library() {
  const [way, setWay] = useState<CreationWay>('templates');
  // The details stay for the next cards.
  const [draft, setDraft] = useDraft('new-card', newDraft);
  const choice = { way, onChoose: setWay };
  if (way === 'business') return <BcgBusinessCardWizard choice={choice} />;
  if (way === 'existing') return <BcgExistingCardWizard choice={choice} />;
  return <TemplatePages draft={draft} onChange={setDraft} choice={choice} />;
}

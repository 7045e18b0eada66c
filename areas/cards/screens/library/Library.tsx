import { useState } from 'react';

import { BcgBusinessCardWizard } from '../company/BcgBusinessCardWizard';
import { useStudio } from '../studioContext';
import { BcgExistingCardWizard } from './BcgExistingCardWizard';
import { type Draft, newDraft } from './draft';
import { TemplatePages } from './TemplatePages';
import type { CreationWay } from './WayChoice';

/** The person's cards, and three ways to a new one. */
export function Library() {
  const [way, setWay] = useState<CreationWay>('templates');
  const studio = useStudio();
  const [draft, setDraft] = useState<Draft>(() => ({
    ...newDraft,
    contact: studio.store.getState().typedContact ?? newDraft.contact,
  }));
  const change = (next: Draft) => {
    studio.store.setState({ typedContact: next.contact });
    setDraft(next);
  };
  const choice = { way, onChoose: setWay };
  if (way === 'business') return <BcgBusinessCardWizard choice={choice} />;
  if (way === 'existing') return <BcgExistingCardWizard choice={choice} />;
  return <TemplatePages draft={draft} onChange={change} choice={choice} />;
}

/*
 * Lets the user choose who may see a work, and shows its source, order, date and consent for
 * reference. The choice is written to the shared draft, not stored on its own, and the way on
 * leads to the review step. It sits beside the numbered steps, so it passes no `step` to the page.
 */
import { useState } from 'react';

import { inWords } from '@/base/inWords';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Choices } from '@/ui/forms/Choices';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { formatDayMonthYear } from '../../../records/work/orderDates';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { changeDraft, entryForm, numberOfOrder, openStep, relatedOrderOf } from '../../entryForm';
import { labelOfSource, visibilities } from '../../works';
import { StepPage } from './StepPage';

/** Who sees a stored work, and where it comes from. */
export function SettingsStep() {
  const workspace = useWorkspace();
  const draft = useSlice(entryForm, (now) => now.draft);
  const [problem, setProblem] = useState('');

  // A refused choice leaves the draft untouched, so the earlier option stays marked while the
  // warning explains why. The next allowed choice clears the warning.
  function choose(visibility: string) {
    // Only `client_visible` depends on consent, and only the exact value `allowed` satisfies it.
    // With any other consent, picking `client_visible` is refused, while the remaining
    // visibilities go through.
    const isAllowed = visibility !== 'client_visible' || draft.clientConsent === 'allowed';
    setProblem(
      isAllowed
        ? ''
        : 'Record client consent before making this completed work visible to clients.',
    );
    if (isAllowed) changeDraft(workspace, { visibility });
  }

  // May find no order. The facts then fall back to the stored id, and to "None" if that is empty
  // too.
  const order = relatedOrderOf(workspace, draft);
  return (
    <StepPage title="Catalog Settings" onBack={() => openStep(workspace, 'details')}>
      <SectionLabel>Visibility</SectionLabel>
      <Choices<string> choices={visibilities} chosen={draft.visibility} onChoose={choose} />
      {problem !== '' && <Banner kind="warning" message={problem} />}
      <Card>
        <CardTitle>Authenticity & Provenance</CardTitle>
        <Facts
          facts={[
            { label: 'Source', value: labelOfSource(draft.jobSource) },
            {
              label: 'Related order',
              value: numberOfOrder(order) || draft.relatedOrderId || 'None',
            },
            {
              label: 'Completion date',
              value: formatDayMonthYear(draft.completionDate) || 'Not recorded',
            },
            { label: 'Client consent', value: inWords(draft.clientConsent) },
          ]}
        />
      </Card>
      <Button label="Continue to Review" onPress={() => openStep(workspace, 'review')} />
    </StepPage>
  );
}

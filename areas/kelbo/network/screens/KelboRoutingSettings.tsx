import { useEffect, useEffectEvent, useState } from 'react';

import {
  addDepartment,
  KELBO_ROUTES,
  setRoute,
  type WorkflowSettings,
  workflowOf,
} from '@/contract/kelbo/enquiries';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { actInKelboCapacity, asOneself } from '../../service/kelboService';
import { PanelInput } from '../../workspace/screens/kit';

type Route = (typeof KELBO_ROUTES)[number];

/** The queues of a business, and which enquiries go to them. Give it the business as its `key`. */
export function KelboRoutingSettings({ businessId }: { businessId: string }) {
  const { run, isBusy, problem, clear } = useTask('Please try again.');
  const [settings, setSettings] = useState<WorkflowSettings | null>(null);
  const [changed, setChanged] = useState<Route | null>(null);
  const [name, setName] = useState('');
  const [result, setResult] = useState('');

  async function change(ask: () => Promise<WorkflowSettings>, success = ''): Promise<boolean> {
    setResult('');
    const isDone = await run(async (isCurrent) => {
      const changedSettings = await ask();
      if (isCurrent()) setSettings(changedSettings);
    });
    if (isDone) setResult(success);
    return isDone;
  }
  const load = () => change(() => actInKelboCapacity(asOneself, workflowOf, { businessId }));
  const loadFirst = useEffectEvent(load);
  useEffect(() => void loadFirst(), []);

  if (!settings) {
    return isBusy ? (
      <Text color="mutedText">Loading workflow settings…</Text>
    ) : (
      <>
        <Text color="dangerText">{problem}</Text>
        <Button
          compact
          kind="outlined"
          label="Retry loading workflow settings"
          onPress={() => void load()}
        />
      </>
    );
  }
  const { departments, routes } = settings;

  async function addQueue() {
    const isAdded = await change(
      () => actInKelboCapacity(asOneself, addDepartment, { businessId, name }),
      'Queue saved.',
    );
    if (isAdded) setName('');
  }
  async function routeTo({ value: purpose }: Route, departmentId: string | null) {
    const isSaved = await change(
      () => actInKelboCapacity(asOneself, setRoute, { businessId, purpose, departmentId }),
      'Routing saved.',
    );
    if (isSaved) setChanged(null);
  }
  const queueOf = ({ value }: Route) =>
    departments.find(({ id }) => id === routes[value])?.name ??
    (value === 'fallback' ? 'General queue' : 'Default routing');
  const button = (label: string, onPress: () => void) => (
    <Button key={label} compact kind="outlined" label={label} disabled={isBusy} onPress={onPress} />
  );
  return (
    <>
      <Text variant="strong">Queues</Text>
      <Text variant="note" color="mutedText">
        {departments.map((queue) => queue.name).join(' · ') || 'General queue'}
      </Text>
      <PanelInput placeholder="New queue name" maxLength={180} value={name} onChange={setName} />
      <Button
        compact
        kind="outlined"
        label="Add queue"
        disabled={isBusy || !name.trim()}
        onPress={() => void addQueue()}
      />
      <Text variant="strong">Route enquiries by contact purpose</Text>
      {changed ? (
        <>
          <Text variant="label">{changed.label}</Text>
          {departments.map((queue) =>
            button(`Route to ${queue.name}`, () => void routeTo(changed, queue.id)),
          )}
          {button('Use default routing', () => void routeTo(changed, null))}
          {button('Cancel route change', () => setChanged(null))}
        </>
      ) : (
        KELBO_ROUTES.map((route) =>
          button(`${route.label} · ${queueOf(route)}`, () => {
            clear();
            setResult('');
            setChanged(route);
          }),
        )
      )}
      {(problem || result) !== '' && (
        <Text
          variant="label"
          color={problem ? 'dangerText' : 'accent'}
          accessibilityLiveRegion="polite"
        >
          {problem || result}
        </Text>
      )}
    </>
  );
}

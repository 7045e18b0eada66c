/*
 * Shows the queues of one business, adds new ones and changes which queue an enquiry goes to. The
 * object from openRouting holds the store and the tasks; the component reads both and calls its
 * methods. A route is changed in two steps: choose picks the route, whereupon the queues are
 * offered in place of the list of routes, and routeTo settles it.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { KELBO_ROUTES } from '@/contract/kelbo/enquiries';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { PanelInput } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { type KelboRouting, openRouting } from '../routing';

/** Which enquiries go to which queue of a business. Give it the business as its `key`. */
export function KelboRoutingSettings({ businessId }: { businessId: string }) {
  // The initialiser runs for the first render only. A later businessId would be ignored, which is
  // why the key has to change with the business.
  const [routing] = useState(() => openRouting(businessId));
  // The arrow passes on what open returns, so React takes a function returned from it as the
  // cleanup.
  useEffect(() => routing.open(), [routing]);
  const { isBusy, problem } = useTaskOf(routing.tasks);
  const { settings, changed, newName, result } = useStore(routing.store);

  // The label doubles as the key, which the buttons made in a map need, so labels within one list
  // have to differ. A caller that gives its own isDisabled replaces the default and must include
  // isBusy itself, as "Add queue" does.
  const button = (label: string, onPress: () => void, isDisabled = isBusy) => (
    <Button
      key={label}
      compact
      kind="outlined"
      label={label}
      disabled={isDisabled}
      onPress={onPress}
    />
  );
  // A first load that failed ends here too: no settings and no longer busy, so the problem and a
  // retry are shown.
  if (!settings) {
    return isBusy ? (
      <Text color="mutedText">Loading workflow settings…</Text>
    ) : (
      <>
        <Text color="dangerText">{problem}</Text>
        {button('Retry loading workflow settings', routing.load)}
      </>
    );
  }
  const { departments, routes } = settings;
  // A route whose id is found among the departments shows that department's name. With no id, or
  // one that is not in the list, "fallback" reads "General queue" and another route "Default
  // routing".
  const queueOf = ({ value }: KelboRouting) =>
    departments.find(({ id }) => id === routes[value])?.name ??
    (value === 'fallback' ? 'General queue' : 'Default routing');
  return (
    <>
      <Text variant="strong">Queues</Text>
      <Text variant="note" color="mutedText">
        {departments.map(({ name }) => name).join(' · ') || 'General queue'}
      </Text>
      <PanelInput
        placeholder="New queue name"
        maxLength={180}
        value={newName}
        onChange={(text) => routing.store.setState({ newName: text })}
      />
      {button('Add queue', routing.addQueue, isBusy || !newName.trim())}
      <StepMessage kind={problem ? 'error' : 'success'} message={problem || result} />
      <Text variant="strong">Route enquiries by contact purpose</Text>
      {changed ? (
        <>
          <Text variant="label">{changed.label}</Text>
          {departments.map(({ id, name }) =>
            button(`Route to ${name}`, () => routing.routeTo(changed, id)),
          )}
          {button('Use default routing', () => routing.routeTo(changed, null))}
          {button('Cancel route change', () => routing.choose(null))}
        </>
      ) : (
        KELBO_ROUTES.map((route) =>
          button(`${route.label} · ${queueOf(route)}`, () => routing.choose(route)),
        )
      )}
    </>
  );
}

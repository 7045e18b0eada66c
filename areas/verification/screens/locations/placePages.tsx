/*
 * Contains the forms for the residence, the type of workplace and the workplace itself. Edits go
 * into the store at once, which is why the functions that save them are given `locations` and no
 * values. FormPage gives the forms a common frame with one button that is busy while a task runs.
 * The pages neither check the answers nor choose what comes next; they leave the press to the
 * saving functions.
 */
import type { ReactNode } from 'react';
import { useStore } from 'zustand';

import type { WorkplaceType } from '@/contract/verification/records';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Choices } from '@/ui/forms/Choices';
import type { Locations } from '../../locations/locations';
import { chooseWorkplace, saveResidence, saveWorkplace } from '../../locations/saving';
import { Step } from '../pieces';
import { LocationsPage } from './LocationsPage';
import { PlaceFields } from './PlaceFields';

interface PageProps {
  locations: Locations;
}

/**
 * FormPage calls the hook `useTaskOf` in the middle of its JSX. That works because it runs on
 * every render; it must not end up behind a condition.
 */
interface FormPageProps extends PageProps {
  action: string;
  /**
   * Takes no arguments, since the answers are already in the store when the button is pressed.
   */
  onSave: () => void;
  children: ReactNode;
}

/** A page with one button that saves its answers. */
const FormPage = ({ locations, action, onSave, children }: FormPageProps) => (
  <LocationsPage
    locations={locations}
    actions={
      <Button
        label={action}
        trailingIcon="arrow-forward"
        busy={useTaskOf(locations.tasks).isBusy}
        onPress={onSave}
      />
    }
  >
    {children}
  </LocationsPage>
);

export function ResidencePage({ locations }: PageProps) {
  // The selector limits redraws to changes of the residence. This works because PlaceFields passes
  // a new object for an edit instead of changing the old one.
  const residence = useStore(locations.store, (state) => state.residence);
  return (
    <FormPage locations={locations} action="Save residence" onSave={() => saveResidence(locations)}>
      <Step
        n="YOUR LOCATIONS · 5 OF 6 · RESIDENCE"
        title="Where do you currently live?"
        body="Enter your claimed residence. The street address is encrypted before storage and never shown to other users."
      />
      <PlaceFields
        value={residence}
        onChange={(place) => locations.store.setState({ residence: place })}
      />
    </FormPage>
  );
}

/**
 * The order is the order of the choices on the page. The type doesn't demand that all workplace
 * types are listed, so a new one has to be added here by hand or nobody can choose it.
 */
const workplaceChoices: { value: WorkplaceType; label: string; note: string }[] = [
  { value: 'fixed_office', label: 'Fixed office', note: 'A regular office or shop location' },
  {
    value: 'shared_workspace',
    label: 'Shared workspace',
    note: 'A coworking or shared business location',
  },
  { value: 'home_office', label: 'Home office', note: 'You work from your residence' },
  { value: 'mobile_workplace', label: 'Mobile workplace', note: 'Your work location changes' },
  {
    value: 'no_current_office',
    label: 'No current office',
    note: 'You work but have no office to claim',
  },
  { value: 'not_employed', label: 'Not employed', note: 'No workplace applies to you' },
];

export function WorkplaceTypePage({ locations }: PageProps) {
  // Tapping a choice just marks it in the store. `chooseWorkplace` acts on it when 'Continue' is
  // pressed.
  const chosen = useStore(locations.store, (state) => state.workplaceType);
  return (
    <FormPage locations={locations} action="Continue" onSave={() => chooseWorkplace(locations)}>
      <Step
        n="YOUR LOCATIONS · 5 OF 6 · WORK"
        title="Which workplace description is truthful for you?"
        body="You are not required to invent an office. Choose the option that describes your actual situation."
      />
      <Choices
        choices={workplaceChoices}
        chosen={chosen}
        onChoose={(type) => locations.store.setState({ workplaceType: type })}
      />
    </FormPage>
  );
}

export function WorkplacePage({ locations }: PageProps) {
  // The type changes nothing but the title: a home office gets the same fields, filled with
  // whatever `workplace` holds, and is asked for a confirmation.
  const { workplace, workplaceType } = useStore(locations.store);
  return (
    <FormPage locations={locations} action="Save workplace" onSave={() => saveWorkplace(locations)}>
      <Step
        n="YOUR LOCATIONS · 5 OF 6 · WORKPLACE"
        title={
          workplaceType === 'home_office'
            ? 'Confirm your home-office location'
            : 'Where is your workplace?'
        }
        body="This claim is private. GPS evidence will be requested only for a location you actually claim."
      />
      <PlaceFields
        value={workplace}
        onChange={(place) => locations.store.setState({ workplace: place })}
      />
    </FormPage>
  );
}

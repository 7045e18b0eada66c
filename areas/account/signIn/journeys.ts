/*
 * Turns the journey id from the server into the texts a person sees. journeyIdOf reads the id out
 * of an answer, and labelJourney and messageForJourney look it up in one table, with a neutral
 * text for ids that the table lacks. Which step follows a journey is decided elsewhere; this is
 * wording only.
 */
import { fieldsOf, textOf } from '@/base/fields';

interface Journey {
  label: string;
  message: string;
}

/** For accounts from before there were keys. */
export const upgradeJourney = 'existing_user_mak_setup';

/** How people get from a verified phone number to their account. */
const journeys: Record<string, Journey> = {
  new_registration: {
    label: 'New Registration',
    message:
      'This phone number has not created an Orvanta Identity yet. We will continue by creating your Identity profile and issuing its permanent MAK.',
  },
  [upgradeJourney]: {
    label: 'Identity Security Upgrade',
    message:
      'Your existing Orvanta Identity predates MAK. This authorized device can now receive the permanent MAK for the same Identity without changing your account or data.',
  },
  welcome_back: {
    label: 'Welcome Back',
    message:
      'We recognised an existing Orvanta Identity connected to this phone number. We will continue with the welcome-back journey.',
  },
  new_device: {
    label: 'New Device',
    message:
      'We recognised your Identity, but this appears to be a new device. We will continue with secure device evaluation.',
  },
  number_change: {
    label: 'Number Change',
    message:
      'We found signs of an existing Identity with a phone-number change journey. We will continue with Identity confirmation.',
  },
  identity_recovery: {
    label: 'Identity Recovery',
    message: 'This Identity requires a governed recovery journey before access can continue.',
  },
};

/**
 * Stands in for an id that the table lacks, the empty id before an evaluation included, so there
 * is always a label and a message.
 */
const unknownJourney: Journey = {
  label: 'Evaluating Identity',
  message: 'Orvanta is evaluating your verified phone against the Identity and MAK rules.',
};

/**
 * Looks at own keys alone: a bare lookup of "constructor" would find what objects inherit, and its
 * label would be undefined.
 */
const journeyFor = (id: string): Journey =>
  (Object.hasOwn(journeys, id) && journeys[id]) || unknownJourney;

export const labelJourney = (id: string): string => journeyFor(id).label;
export const messageForJourney = (id: string): string => journeyFor(id).message;

/** The server answers with the id alone or with an object that contains it. */
export const journeyIdOf = (answer: unknown): string =>
  textOf(fieldsOf(answer).journey) || textOf(answer);

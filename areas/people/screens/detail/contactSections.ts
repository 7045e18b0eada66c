import type { ComponentType } from 'react';

import type { LocalContact } from '../../contacts/localContacts';
import type { ContactRequest } from '../../contacts/requests/contactRequests';

export interface ContactSectionProps {
  contact: LocalContact;
  isBlocked: boolean;
  isEnded: boolean;
  /** Closes the page and opens the chat with the contact. */
  onMessage: () => void;
}

export interface RequestSectionProps {
  request: ContactRequest;
}

/** What other areas know of a contact. They stand above this one, and so hand it in. */
export interface ContactSections {
  BusinessCard: ComponentType<ContactSectionProps>;
  Biography: ComponentType<ContactSectionProps>;
  /** On the card of an incoming request. */
  RequesterBiography: ComponentType<RequestSectionProps>;
}

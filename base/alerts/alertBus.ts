import { sanitizeUserFacingError } from './userFacingError';

export { sanitizeUserFacingError };

/** The shape that the toolkit's own alert takes, too. */
export interface AlertButton {
  text?: string;
  /** "cancel" and "destructive" have looks of their own. */
  style?: string;
  onPress?: () => void;
}

export interface AlertRequest {
  title: string;
  message: string;
  /** Never empty. */
  buttons: AlertButton[];
  options: object;
  brand: string;
  serviceLabel: string;
}

type AlertPresenter = (request: AlertRequest) => void;

interface AlertBrand {
  brand?: string;
  serviceLabel?: string;
}

export const DEFAULT_ALERT_BUTTON: AlertButton = { text: 'OK' };

let presenter: AlertPresenter | null = null;

/** Raised while nobody could show them, oldest first. */
const pending: AlertRequest[] = [];

/** Shows an alert as soon as those before it are closed. */
export function brovikAlertAlert(
  title: string,
  message: unknown,
  buttons: AlertButton[] = [],
  options: object = {},
  { brand, serviceLabel }: AlertBrand = {},
): void {
  // Questions are written for people, and may name somebody called "SQL".
  const isQuestion = buttons?.some(({ style }) => style === 'cancel');
  const request: AlertRequest = {
    title: String(title ?? ''),
    message: isQuestion ? String(message ?? '') : sanitizeUserFacingError(message),
    buttons: buttons?.length ? buttons : [DEFAULT_ALERT_BUTTON],
    options: options ?? {},
    brand: brand || 'orvanta',
    serviceLabel: serviceLabel || (brand === 'cofra' ? 'Cofra' : 'Orvanta'),
  };
  if (presenter) presenter(request);
  else pending.push(request);
}

/** Hands over what was raised so far, and whatever comes. Returns how to stop that. */
export function setBrovikAlertPresenter(present: AlertPresenter): () => void {
  presenter = present;
  for (let next = pending.shift(); next; next = pending.shift()) present(next);
  return () => {
    if (presenter === present) presenter = null;
  };
}

/** For what the person has once refused: the phone doesn't ask them again. */
export const alertPermissionNeeded = (title = 'Permission needed'): void =>
  brovikAlertAlert(title, 'Your phone’s settings decide this. Allow it there for Orvanta.');

interface AlertFacility {
  alert(title: string, message?: string, buttons?: AlertButton[], options?: object): void;
  __brovikAlertInstalled?: boolean;
}

/** Sends the toolkit's own alerts here; in a browser they would show nothing at all. */
export function installNativeAlertBridge(facility: AlertFacility | undefined): void {
  if (!facility || facility.__brovikAlertInstalled) return;
  facility.alert = (title, message, buttons, options) =>
    brovikAlertAlert(title, message, buttons, options);
  facility.__brovikAlertInstalled = true;
}

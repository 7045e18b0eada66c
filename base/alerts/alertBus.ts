import { sanitizeUserFacingError } from './userFacingError';

export { sanitizeUserFacingError };

/** As in React Native's own `Alert`. */
export interface AlertButton {
  text?: string;
  /** "cancel" and "destructive" change the look. */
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

/** Alerts from before there was a presenter, oldest first. */
const pending: AlertRequest[] = [];

/** Shows an alert once earlier ones are closed. */
export function brovikAlertAlert(
  title: string,
  message: unknown,
  buttons: AlertButton[] = [],
  options: object = {},
  { brand, serviceLabel }: AlertBrand = {},
): void {
  const request: AlertRequest = {
    title: String(title ?? ''),
    message: sanitizeUserFacingError(message),
    buttons: buttons?.length ? buttons : [DEFAULT_ALERT_BUTTON],
    options: options ?? {},
    brand: brand || 'orvanta',
    serviceLabel: serviceLabel || (brand === 'cofra' ? 'Cofra' : 'Orvanta'),
  };
  if (presenter) presenter(request);
  else pending.push(request);
}

/** Passes pending and future alerts to `present`. Returns the function that ends it. */
export function setBrovikAlertPresenter(present: AlertPresenter): () => void {
  presenter = present;
  for (let next = pending.shift(); next; next = pending.shift()) present(next);
  return () => {
    if (presenter === present) presenter = null;
  };
}

interface AlertFacility {
  alert(title: string, message?: string, buttons?: AlertButton[], options?: object): void;
  __brovikAlertInstalled?: boolean;
}

/** Redirects React Native's own alerts, which do nothing in a browser. */
export function installNativeAlertBridge(facility: AlertFacility | undefined): void {
  if (!facility || facility.__brovikAlertInstalled) return;
  facility.alert = (title, message, buttons, options) =>
    brovikAlertAlert(title, message, buttons, options);
  facility.__brovikAlertInstalled = true;
}

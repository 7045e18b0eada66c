/*
 * Connects the alert queue to the card: the queue puts a request into state, the card draws it,
 * and an answer goes back to the queue, which decides what shows next.
 */
import { useEffect, useRef, useState } from 'react';

import type { AlertRequest } from '@/base/alerts/alertBus';
import { type AlertQueue, openAlertQueue } from '@/base/alerts/alertQueue';
import { DoublePressShield } from '../DoublePressShield';
import BrovikAlert from './BrovikAlert';

/** Shows the app's alerts, one at a time. Mounted once, beside the screens. */
export default function BrovikAlertHost() {
  const [shown, setShown] = useState<AlertRequest | null>(null);
  // A ref, as the callbacks need the queue but drawing doesn't depend on it.
  const queue = useRef<AlertQueue>(null);

  useEffect(() => {
    const opened = openAlertQueue(setShown);
    queue.current = opened;
    return opened.stop;
  }, []);

  if (!shown) return <DoublePressShield />;
  const { title, message, buttons, serviceLabel, brand } = shown;
  return (
    <BrovikAlert
      visible
      type={brand === 'cofra' ? 'cofra' : 'info'}
      title={title}
      message={message}
      serviceLabel={serviceLabel}
      brand={brand}
      buttons={buttons.map((button) => ({
        text: button.text,
        style: button.style,
        // Passes the request's own button, not the copy made for drawing, along with the alert it
        // answers.
        onPress: () => queue.current?.close(shown, button),
      }))}
      onOk={() => queue.current?.close(shown, buttons[0])}
    />
  );
}

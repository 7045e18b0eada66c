/*
 * Measures the card editor in a real page: how long frames take while an object is dragged on a
 * crowded card, and how long the template gallery takes to open. The card is saved through the
 * server and then opened by its id, so the phone shows it as any saved card. Both measurements use
 * the same phone, and the card has to be closed between them.
 */
import type { Page } from 'playwright-core';

import { createBlankDocument } from '@/areas/cards/templates/blankDocument';
import { createBcgTemplate } from '@/areas/cards/templates/createTemplate';
import { fingerOn } from '@/e2e/finger';
import { type App, createPerson, openPhone, press, type SeededPerson } from '@/e2e/phone';
import { leastRatio, type Rows } from './measure';
import { frameTime } from './setup/frameTime';
import { openWebApp } from './setup/webApp';

/** The texts and shapes of five templates on one side. */
function crowdedCard() {
  const document = createBlankDocument();
  const { front } = document.faces;
  const pattern = createBcgTemplate('signature-navy').faces.front;
  Object.assign(front, { background: pattern.background, patternDesign: pattern.patternDesign });
  // Copies the template until there are 60 elements, the last time only as many as still fit: with
  // 25 in a template, 25, 25 and 10. A template without elements would never end the loop.
  for (let index = 0; front.elements.length < 60; index++) {
    for (const element of pattern.elements.slice(0, 60 - front.elements.length)) {
      // The position fills the last twelve digits, such as 000000000007 for the eighth, so copies
      // of one element differ in their ids.
      const id = `bc030000-0000-4030-8030-${String(front.elements.length).padStart(12, '0')}`;
      // Each copy lies 4 further right and 9 further down than the one before, so that they don't
      // cover each other exactly.
      front.elements.push({ ...element, id, x: element.x + index * 4, y: element.y + index * 9 });
    }
  }
  return document;
}

async function openCrowdedCard(app: App, person: SeededPerson): Promise<Page> {
  const response = await fetch(`${app.address}/api/media/bcg/v1/cards`, {
    method: 'POST',
    headers: { authorization: `Bearer ${person.token}`, 'content-type': 'application/json' },
    body: JSON.stringify(crowdedCard()),
  });
  const { card } = (await response.json()) as { card: { id: string } };
  const phone = await openPhone(app, { person });
  await phone.goto(`${app.address}/bcg?cardId=${card.id}`);
  // The text shows that the saved card has arrived; before that there may be nothing to drag.
  await phone.getByText('SAVED · v1').waitFor();
  return phone;
}

/** Drags an object in circles. */
async function dragging(phone: Page) {
  const finger = await fingerOn(phone);
  const area = await phone.getByRole('img', { name: 'New business card, front' }).boundingBox();
  // The finger goes down 150 to the right of the card's top left corner and 80 below it, where an
  // object has to lie.
  const [x, y] = [(area?.x ?? 0) + 150, (area?.y ?? 0) + 80];
  return async () => {
    await finger.down(x, y);
    for (let step = 0; step < 60; step++) {
      // The angle grows by a fifth of a radian to 11.8, which makes nearly two circles with a
      // radius of 40.
      await finger.move(x + 40 * Math.sin(step / 5), y + 40 * Math.cos(step / 5));
    }
    await finger.up();
  };
}

/** From opening the address until this text shows. */
const openingTime = (phone: Page, address: string, words: string) => async () => {
  // Leaves the former page before the clock starts, so that closing it isn't counted.
  await phone.goto('about:blank');
  const start = performance.now();
  await phone.goto(address);
  await phone.getByText(words).first().waitFor();
  return performance.now() - start;
};

export const rows: Rows = async () => {
  const app = await openWebApp();
  const person = await createPerson(app.address, 'Ann');
  const phone = await openCrowdedCard(app, person);
  const drag = await dragging(phone);
  // The second task does nothing, which gives the frames of the same card at rest.
  const dragged = await leastRatio(
    () => frameTime(phone, drag),
    () => frameTime(phone, async () => {}),
  );
  // An open card would come back at the next start.
  await press(phone, 'Cards');
  await phone.getByText('My card designs').waitFor();
  const gallery = await leastRatio(
    openingTime(phone, `${app.address}/bcg`, 'YOUR NAME'),
    openingTime(phone, app.address, 'Dashboard'),
  );

  await app.close();
  return [
    {
      what: 'A frame while an object follows the finger on a card of 60',
      comparedWith: 'one at rest',
      ratio: dragged,
      limit: 1.1,
    },
    {
      what: 'Opening the app at the gallery of card templates',
      comparedWith: 'opening it at Home',
      ratio: gallery,
      limit: 2,
    },
  ];
};

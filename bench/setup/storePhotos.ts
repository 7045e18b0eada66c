/*
 * Paints a pattern in a browser page for each photo, takes a JPEG screenshot of it and uploads
 * that as the owner. The returned addresses differ from the upload addresses by `public` in their
 * path.
 */
import type { App, SeededPerson } from '@/e2e/phone';

/** Puts this many photos into a folder of the server's storage, and returns their addresses. */
export async function storePhotos(
  { browser, address }: App,
  owner: SeededPerson,
  folder: string,
  count: number,
): Promise<string[]> {
  const painter = await browser.newPage({ viewport: { width: 1280, height: 960 } });
  const headers = { 'x-orvanta-session': owner.token, 'content-type': 'image/jpeg' };
  const addresses: string[] = [];
  for (let index = 0; index < count; index++) {
    // The index turns both hues, so that the pictures differ: 0 and 0 for the first, 47 and 91 for
    // the second.
    const colours = `hsl(${index * 47} 70% 50%), hsl(${index * 91} 60% 30%)`;
    await painter.setContent(`<body style="background: repeating-conic-gradient(${colours} 9%)">`);
    const body = await painter.screenshot({ type: 'jpeg', quality: 80 });
    const url = `${address}/storage/v1/object/${folder}/${index}.jpg`;
    const { ok } = await fetch(url, { method: 'POST', headers, body: new Uint8Array(body) });
    if (!ok) throw new Error('The server takes no photo.');
    addresses.push(`${address}/storage/v1/object/public/${folder}/${index}.jpg`);
  }
  await painter.close();
  return addresses;
}

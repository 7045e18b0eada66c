/*
 * Answers the three requests about looks: the list of services with their prices, the analysis of
 * a look, and its rendering. Analysis and rendering both refuse a look without any picture, then
 * pass it to one renderer that is chosen when the answers are registered. The job in the database
 * is updated alongside: analysis marks it before the renderer starts, and rendering completes it
 * after the picture is stored.
 */
import { randomUUID } from 'node:crypto';

import { analyzeLook, listTryOnServices, renderLook } from '../../../../contract/tryOn';
import { serviceRole } from '../../../hosted/database';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { createRenderer, type Look } from './renderer';

const bucket = 'brovik-looks';

function requirePicture({ bodyImage, fabricImage, designImage }: Look): void {
  if (bodyImage || fabricImage || designImage) return;
  throw new Refusal(422, 'no_picture', 'Add body, fabric, or design image first');
}

/** A look costs nobody its picture because a record of it failed. */
const note = (record: Promise<unknown>): Promise<unknown> =>
  record.catch((error) => console.warn('A look was not recorded.', error));

export function answerTryOn(answer: Answer, { database, files }: Backend): void {
  const renderer = createRenderer();

  answer(listTryOnServices, async () => {
    const services = await database.query<{ key: string; pricing: null }>(
      `select key, json_build_object(
         'totalAmount', total_amount, 'currency', currency, 'billable', billable
       ) as pricing
       from tryon_services`,
    );
    return { services };
  });

  answer(analyzeLook, async (look, { me }) => {
    requirePicture(look);
    // Only a job of this person that is still queued moves on, so a second analysis of the same
    // look updates no row and yet runs. Comparing `id::text` lets a malformed id match nothing
    // instead of failing a cast.
    await note(
      database.query(
        `update tamsel_render_jobs
         set status = 'analysing', analysis_started_at = now(), body_image_present = $3,
           fabric_image_present = $4, design_image_present = $5
         where id::text = $1 and uid = $2 and status = 'queued'`,
        [look.lookId, me, ...[look.bodyImage, look.fabricImage, look.designImage].map(Boolean)],
      ),
    );
    return renderer.analyze(look);
  });

  answer(renderLook, async (look, { me, header }) => {
    requirePicture(look);
    const { bytes, type } = await renderer.render(look, me);
    // The random part gives each rendering a name of its own, which suits the long caching below:
    // 31536000 seconds are 365 days.
    const name = `${me}/${randomUUID()}.${type === 'image/png' ? 'png' : 'jpg'}`;
    const upload = { bytes, mimetype: type, cacheControl: 'max-age=31536000' };
    await files.save(serviceRole, { bucket, name }, upload, false);
    const imageUrl = `http://${header('host')}/storage/v1/object/public/${bucket}/${name}`;
    const { lookId, analysisText, renderInstruction } = look;
    const finished = [lookId, me, imageUrl, analysisText, renderInstruction];
    // This comes after the save, so a completed job has a stored picture. A failed save rejects
    // the request, while a failure here is only logged.
    await note(database.query('select complete_look($1, $2, $3, $4, $5)', finished));
    return { imageUrl };
  });
}

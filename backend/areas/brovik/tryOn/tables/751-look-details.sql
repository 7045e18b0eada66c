-- What a look was made of, and what the renderer said of it.
alter table tamsel_render_jobs
  add body_image_present boolean not null default false,
  add fabric_image_present boolean not null default false,
  add design_image_present boolean not null default false,
  add analysis_text text,
  add render_instruction text;

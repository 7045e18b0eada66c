-- "Ada O.", or nobody's name.
create function name_of_reviewer(rating brovik_job_ratings) returns text
language sql stable as $$
  select case rating.attribution_mode
    when 'first_name_initial' then coalesce(
      split_part(name, ' ', 1) || coalesce(' ' || left(substring(name from ' (\S+)$'), 1) || '.', ''),
      'Verified Orvanta Client'
    )
    else 'Verified Orvanta Client'
  end
  from (select trim(display_name_of(rating.client_uid::uuid)) as name) client
$$;

create function rating_to_show(rating brovik_job_ratings) returns jsonb
language sql stable as $$
  select to_jsonb(rating) || jsonb_build_object(
    'customer_display_name', name_of_reviewer(rating),
    'verified_job', true,
    'created_at', rating.rated_at
  )
$$;

create function brovik_submit_job_rating(
  p_order_id text, p_overall_rating integer, p_workmanship_rating integer, p_fit_rating integer,
  p_timeliness_rating integer, p_communication_rating integer, p_review_text text,
  p_attribution_mode text
) returns jsonb
language plpgsql security definer set search_path = public as $$
declare
  job brovik_orders;
  rating brovik_job_ratings;
begin
  select * into job from brovik_orders where id = p_order_id and client_uid = caller_uid();
  if job.id is null then
    raise exception 'Only the client of an order can rate it.';
  end if;
  if job.receipt_confirmed_at is null and job.status <> 'delivered' then
    raise exception 'You can rate this order once you have received it.' using errcode = 'PT409';
  end if;
  insert into brovik_job_ratings (
    order_id, business_uid, client_uid, overall_rating, workmanship_rating, fit_rating,
    timeliness_rating, communication_rating, review_text, attribution_mode
  ) values (
    job.id, job.business_uid, caller_uid(), p_overall_rating, p_workmanship_rating, p_fit_rating,
    p_timeliness_rating, p_communication_rating, trim(coalesce(p_review_text, '')), p_attribution_mode
  )
  on conflict (order_id) do nothing
  returning * into rating;
  if rating.id is not null then
    return rating_to_show(rating);
  end if;
  -- The same rating again is fine, as the first answer may have been lost.
  select * into rating from brovik_job_ratings where order_id = job.id;
  if (
    rating.overall_rating, rating.workmanship_rating, rating.fit_rating, rating.timeliness_rating,
    rating.communication_rating, rating.review_text, rating.attribution_mode
  ) is distinct from (
    p_overall_rating, p_workmanship_rating, p_fit_rating, p_timeliness_rating,
    p_communication_rating, trim(coalesce(p_review_text, '')), p_attribution_mode
  ) then
    raise exception 'You have already rated this order.' using errcode = 'PT409';
  end if;
  return rating_to_show(rating);
end
$$;

create function brovik_list_my_job_ratings() returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(rating_to_show(rating) order by rated_at), '[]')
  from brovik_job_ratings rating where client_uid = caller_uid()
$$;

-- For the business.
create function brovik_rating_of_order(p_order_id text) returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(rating_to_show(rating) - 'client_uid'), '[]')
  from brovik_job_ratings rating
  where order_id = p_order_id and business_uid = caller_uid() and status = 'published'
$$;

-- For everybody who is signed in.
create function brovik_list_public_business_ratings(p_business_uid text) returns jsonb
language sql stable security definer set search_path = public as $$
  select coalesce(jsonb_agg(rating_to_show(rating) - 'client_uid' order by rated_at desc), '[]')
  from brovik_job_ratings rating
  where business_uid = p_business_uid and status = 'published' and caller_uid() is not null
$$;

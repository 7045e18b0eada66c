-- Whether somebody of a business sees what lies in a queue. The owner, who is no representative, is in
-- all; null is the general queue.
create function kelbo_is_in_queue(representative uuid, department uuid) returns boolean
language sql stable as $$
  select representative is null or case
    when department is null then exists (
      select from kelbo_representatives where id = representative and is_in_general_queue
    )
    else exists (
      select from kelbo_queue_members
      where representative_id = representative and department_id = department
    )
  end
$$;

-- Where a business reads an enquiry first.
create function kelbo_queue_for(business uuid, reason text) returns uuid
language sql stable as $$
  select department_id from kelbo_routes
  where business_id = business and purpose in (reason, 'fallback')
  order by purpose = 'fallback' limit 1
$$;

-- Who takes care of a case. Nobody, once that person no longer answers enquiries in its queue: then it
-- waits there again.
create function kelbo_assignee_of(enquiry kelbo_enquiries) returns uuid
language sql stable as $$
  select enquiry.assignee_id where exists (
    select from kelbo_mandates
    where business_id = enquiry.to_business_id and user_id = enquiry.assignee_id
      and 'enquiry.respond' = any (actions)
      and kelbo_is_in_queue(representative_id, enquiry.department_id)
  )
$$;

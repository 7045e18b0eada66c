create index brovik_orders_request on brovik_orders (job_request_id);

/** A record's number, or its code: the server takes and gives either. */
export type Id = number | string;

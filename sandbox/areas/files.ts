// Being written: plans of the day, inspections and supervisions, and the file service.
export {}

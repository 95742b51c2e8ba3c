/** Paths that belong to the servers; every other one is the app's. */
export const serverPaths =
  '^/(sandbox|useragree|commons-|common-activiti|quv-|file-server|business-file-server|app-version|smartDevice|vexa-|wmq/api|into/api|static/into)'

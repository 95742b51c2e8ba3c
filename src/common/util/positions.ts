export interface LocationStorageInfo {
  coordinateX: number
  coordinateY: number
  storage_coordinate: string
  time: string
  city?: string
  storage_location?: string
}

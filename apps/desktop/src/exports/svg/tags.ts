/** Every tag of written SVG with its attributes. Texts may read like either, but hold no "<". */
export const TAGS = /<[a-z](?:"[^"]*"|'[^']*'|[^"'>])*>/gi;

new Intl.DateTimeFormat()
close()
